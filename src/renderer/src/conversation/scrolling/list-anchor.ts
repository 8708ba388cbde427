import { isInSight } from '@/ui/show-message';
import { END_PX } from './follow-state';
import { findInHand, isInFilledCard, isInHand, isWritingAt } from './in-hand';
import { type Mark, markOf, movedBy } from './marks';
import { type ReadingPlace, readingPlace } from './reading-place';
import { distanceToEnd, type ScrollFollow, type ScrollMetrics, TOLERANCE_PX } from './scroll-follow';

/** For this long after a click on a button, its message keeps its place. */
const ANCHOR_KEEP_MS = 2000;
/** If a clicked message grows by more than this, the person has opened something in it. Answering a card adds less. */
const OPENED_PX = 15;

export const metricsOf = (box: Element): ScrollMetrics => ({
  top: box.scrollTop,
  height: box.scrollHeight,
  viewport: box.clientHeight,
});

const edgesOf = (element: Element) => element.getBoundingClientRect();

interface ListEnd {
  /** Whether the person is at the end of the list. */
  atEnd: () => boolean;
  /** Determines this again from the current position. */
  settle: () => void;
}

/** Where everything was after the last change. */
interface Places {
  scrollTop: number;
  width: number;
  height: number;
  /** The button or field that the person may have in hand. It stays noted until the list goes to its end. */
  aim: Mark | null;
  clicked: Mark | null;
  text: ReadingPlace | null;
  /** The newest message when the list was last at its end. */
  newest: Element | null;
  /**
   * Whether a panel that opened by a click has pushed the end out of sight. Until a new message arrives or the box
   * changes its size, the list doesn't go there.
   */
  isPushed: boolean;
}

/**
 * Keeps exactly one thing in its place on the screen, whatever changes in the list:
 * 1. what the person has in hand: the button that they are about to press, the card in which they write, or the message
 *    in which they have just clicked a button
 * 2. otherwise the end of the list, if they are there
 * 3. otherwise the text that they read
 */
export class ListAnchor {
  private places: Places;
  private clicked: { button: Element; row: Element; size: DOMRect; at: number } | null = null;

  constructor(
    private readonly box: Element,
    private readonly follow: ScrollFollow,
    private readonly end: ListEnd,
  ) {
    this.places = this.look();
  }

  private get list(): HTMLElement {
    return this.box.firstElementChild as HTMLElement;
  }

  /**
   * Puts the anchor back. Call this after each change of rows or sizes. If rows were added to one `stream` of messages,
   * the text in it is what the person reads. Returns whether the list has yet to go to its end.
   */
  hold(stream: Element = this.box): boolean {
    this.places = this.look(this.holdAnchor(stream));
    const isPushedDown = this.list.style.marginTop !== '';
    return this.isFollowing() && (isPushedDown || distanceToEnd(metricsOf(this.box)) > TOLERANCE_PX);
  }

  /**
   * Notes the new place if the list has been scrolled. Not for use after a change of sizes: the browser's own scroll
   * anchoring moves the list then, too.
   */
  noteScroll(): void {
    const { scrollTop, aim, isPushed } = this.places;
    if (this.box.scrollTop === scrollTop) return;
    // When a panel opens, that anchoring fires a scroll event before `hold` moves the list back.
    if (this.isResized() && this.end.atEnd() && this.inHand()) return;
    // The person reads on below the card in which they write, or what a panel has pushed out of sight.
    const isReadingOn = isPushed || (aim && isWritingAt(aim.element));
    if (isReadingOn && this.follow.userActive()) this.end.settle();
    this.places = this.look();
  }

  /**
   * Call this when rows change, because a jump may have scrolled the list since the last frame. If the person has a
   * button or field in hand, it was the browser's own scroll anchoring, which doesn't know about that.
   */
  noteJump(): void {
    const { aim } = this.places;
    if (!aim || !this.isInHand(aim)) this.noteScroll();
  }

  /** Call this when the pointer or the focus has moved. */
  noteAim(): void {
    const aim = findInHand(this.box);
    if (!aim || aim === this.places.aim?.element) return;
    this.noteScroll();
    this.hold();
  }

  /** Call this when an element in the list has received the focus. The browser scrolls to a focused message. */
  noteFocus(element: Element): void {
    if (element.matches('.msg') && this.box.scrollTop !== this.places.scrollTop) this.end.settle();
  }

  /** Call this when the person clicks a button in a row, before anything opens there. */
  noteClick(button: Element, row: Element): void {
    this.noteScroll();
    this.clicked = { button, row, size: edgesOf(row), at: Date.now() };
    this.hold();
  }

  /** Call this when the person writes in a card. The browser scrolls to the caret right afterwards, if necessary. */
  noteInput(): void {
    this.clicked = null;
    this.hold();
  }

  /** Call this when the person turns to the end of the list, or jumps to a message. */
  letGo(): void {
    this.follow.gestureUntil = 0;
    this.clicked = null;
    Object.assign(this.places, { aim: null, clicked: null });
  }

  goToEnd(): void {
    this.places.aim = null;
    this.scrollBy(this.box.scrollHeight);
  }

  /** Chooses the anchor and puts it back. Returns its mark, or null if the list is at its end or moved by the person. */
  private holdAnchor(stream: Element): Mark | null {
    if (this.follow.smoothing()) return null;
    const inHand = this.inHand();
    if (inHand) return this.holdInHand(inHand);
    if (this.isFollowing() && !this.follow.userActive()) return this.holdEnd();
    return this.holdText(stream);
  }

  private isResized(): boolean {
    return this.box.clientWidth !== this.places.width;
  }

  /** Returns whether the list belongs at its end. */
  private isFollowing(): boolean {
    const { isPushed, height, newest } = this.places;
    const isSame = !this.isResized() && this.box.clientHeight === height && this.newest() === newest;
    return this.end.atEnd() && !(isPushed && isSame);
  }

  private newest(): Element | null {
    const streams = this.box.getElementsByClassName('msg-stream');
    // The last child is the focusable edge of the list.
    return streams[streams.length - 1]?.lastElementChild?.previousElementSibling ?? null;
  }

  private inHand(): Mark | null | undefined {
    const { aim, clicked } = this.places;
    return [aim, clicked].find((mark) => mark && this.isInHand(mark));
  }

  private isInHand({ element }: Mark): boolean {
    const { clicked } = this;
    if (!element.isConnected) return false;
    if (element !== clicked?.row) return isInHand(element);
    // Once a decision has removed its buttons, the person waits for what comes next.
    return Date.now() - clicked.at < ANCHOR_KEEP_MS && (clicked.button.isConnected || this.hasOpened());
  }

  /** Returns whether the person has opened something in the clicked message. */
  private hasOpened(): boolean {
    if (!this.clicked) return false;
    const { row, size } = this.clicked;
    const { width, height } = edgesOf(row);
    // In another width, the message has more or fewer lines.
    return width === size.width && height - size.height > OPENED_PX;
  }

  private holdInHand(mark: Mark): Mark {
    const { text } = this.places;
    // A long message may begin out of sight. In another width, holding its beginning would move the visible text away.
    const held = (this.isResized() && mark.offset < edgesOf(this.box).top && text?.first) || mark;
    this.putBack(held);
    // A list too short to scroll is at the bottom of its box, and grows upwards. A top margin moves it back.
    const risen = -movedBy(held);
    const { box, list } = this;
    if (risen >= 1) list.style.marginTop = `${edgesOf(list).top - edgesOf(box).top + risen}px`;

    if (mark.element !== this.clicked?.row) return held;
    if (this.isResized()) this.places.isPushed = true;
    // Closing what was opened can lead back to the end.
    if (this.hasOpened() || !this.end.atEnd()) this.end.settle();
    return held;
  }

  private holdEnd(): Mark | null {
    const { aim } = this.places;
    // The person has paused in a card's field, or clicked beside it. Their words must not disappear.
    if (aim?.element.isConnected && isInFilledCard(aim.element)) {
      const bottomAtEnd = edgesOf(aim.element).bottom - distanceToEnd(metricsOf(this.box));
      if (bottomAtEnd < edgesOf(this.box).top) {
        this.end.settle();
        return this.holdText();
      }
    }
    this.list.style.marginTop = '';
    if (this.follow.onResize(true, metricsOf(this.box))) this.goToEnd();
    return null;
  }

  private holdText(stream = this.box): Mark | null {
    const { text } = this.places;
    if (!text) return null;
    // In another width, lines break elsewhere. The part at the upper edge would move if one below it was held.
    const parts = this.isResized() ? [text.first, ...text.begun] : [...text.begun, text.first];
    const part = parts.find(({ element }) => stream.contains(element));
    if (part) this.putBack(part);
    return part ?? null;
  }

  private putBack(mark: Mark): void {
    const moved = movedBy(mark);
    // Writing the position would end a smooth scroll.
    if (Math.abs(moved) >= 0.5) this.scrollBy(moved);
  }

  private scrollBy(distance: number): void {
    this.box.scrollTop += distance;
    this.follow.pinned(this.box.scrollTop, this.box.scrollHeight);
  }

  private look(last: Mark | null = null): Places {
    const { box, clicked } = this;
    // The anchor keeps its exact place. The browser rounds scroll positions, and the errors would add up.
    const anchor = last && Math.abs(movedBy(last)) < 1 ? last : null;
    const mark = (element: Element, edge?: Mark['edge']) =>
      anchor?.element === element ? anchor : markOf(element, edge);
    // The person doesn't have in hand what they have scrolled out of sight.
    const markInSight = (element?: Element, edge?: Mark['edge']) =>
      element && isInSight(element) ? mark(element, edge) : null;
    const text = readingPlace(box, mark);
    // It also stays the anchor: rows that were added above it may still change their height when they are rendered.
    if (anchor && this.places.text?.begun.includes(anchor)) text?.begun.unshift(anchor);
    const distance = distanceToEnd(metricsOf(box));
    return {
      scrollTop: box.scrollTop,
      width: box.clientWidth,
      height: box.clientHeight,
      // A field grows upwards, so that what is below it stays in sight.
      aim: markInSight(findInHand(box) ?? this.places?.aim?.element, 'bottom'),
      clicked: markInSight(clicked?.row),
      text,
      newest: distance > END_PX ? this.places?.newest : this.newest(),
      isPushed: distance > TOLERANCE_PX && this.places?.isPushed,
    };
  }
}
