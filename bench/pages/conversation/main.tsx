/*
 * Renders thousands of messages in the app's own list or in virtua's, and measures opening, fast
 * scrolling and the adding of older messages. `open` mounts a list in a new element, waits until
 * the newest message is in view and returns the scroll box with functions to render again and to
 * close. The other measurements find rows by their class and id, so both lists must render rows
 * that carry them. Each measurement closes its list at the end, because rows are also looked up by
 * id in the whole document, where a second open list would interfere.
 */
import type { Message } from '@/lib/records/messages';
import 'bolm-ui/styles/index.css';
import '@/lib/texts/provide-all';
import { type ReactElement, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { VList, type VListHandle } from 'virtua';
import { MessageRow } from '@/conversation/list/message-row';
import { MessageStream } from '@/conversation/list/message-stream';
import { useStickyScroll } from '@/conversation/scrolling/use-sticky-scroll';
import '@/conversation/chat.css';
import { channel, messageAt, NOTHING_PENDING } from '../sample-channel';

const MESSAGES = 10_000;
const OLDER = 50;
/**
 * More than the 800 px height of the box, so that one step leaves nothing of the previous view on
 * screen.
 */
const FAST_PX = 900;
const FRAMES = 60;

/**
 * `from` leaves out the oldest messages without renumbering the others: with 50, the list starts
 * at message 50 and still ends at 9999. A message therefore has the same id in the short and in
 * the full list.
 */
const messagesOf = (round: number, from = 0) =>
  Array.from({ length: MESSAGES - from }, (_, i) => messageAt(i + from, round));

interface ListProps {
  items: Message[];
}

function Ours({ items }: ListProps) {
  const box = useRef<HTMLDivElement>(null);
  const { hold, onScroll } = useStickyScroll(box, items, { newer: false });
  useLayoutEffect(() => hold(), [hold]);
  return (
    // Switch off the browser's own scroll anchoring, which hides faults on some machines only.
    <div
      ref={box}
      data-scroll-box
      onScroll={onScroll}
      style={{ height: 800, overflow: 'auto', overflowAnchor: 'none' }}
    >
      <div className="chat-column">
        <MessageStream channel={channel} items={items} pending={NOTHING_PENDING} hold={hold} />
      </div>
    </div>
  );
}

/** Renders the same rows in virtua's list, as a user of that library would. */
function Peer({ items }: ListProps) {
  const list = useRef<VListHandle>(null);
  // The state keeps its first value, so the effect below doesn't scroll to the end again when
  // older messages make the list longer.
  const [first] = useState(items.length - 1);
  useLayoutEffect(() => {
    list.current?.scrollToIndex(first, { align: 'end' });
  }, [first]);
  return (
    <VList ref={list} data-scroll-box shift style={{ height: 800 }}>
      {items.map((message) => (
        <MessageRow
          key={message.id}
          message={message}
          channel={channel}
          inThread={false}
          openedAt={0}
          look="human"
          last
          foot
        />
      ))}
    </VList>
  );
}

const lists: Record<Side, (props: ListProps) => ReactElement> = { ours: Ours, peer: Peer };
type Side = 'ours' | 'peer';

const frame = () => new Promise((done) => requestAnimationFrame(done));
/** Resolves after the next frame has been painted. */
const drawn = () => frame().then(() => new Promise((done) => setTimeout(done)));

async function open(side: Side, items: Message[]) {
  const List = lists[side];
  const place = document.body.appendChild(document.createElement('main'));
  const root = createRoot(place);
  const start = performance.now();
  flushSync(() => root.render(<List items={items} />));
  const newest = `msg-${items.at(-1)!.id}`;
  const box = place.querySelector<HTMLElement>('[data-scroll-box]')!;
  const arrived = () => {
    const row = document.getElementById(newest)?.getBoundingClientRect();
    return row && row.top < box.getBoundingClientRect().bottom;
  };
  // The first check comes before any waiting, so a list that is in place after the synchronous
  // render isn't charged for a frame.
  while (!arrived()) await frame();
  return {
    box,
    time: performance.now() - start,
    show: (next: Message[]) => flushSync(() => root.render(<List items={next} />)),
    close: () => {
      flushSync(() => root.unmount());
      place.remove();
    },
  };
}

const rowsOf = (box: Element) => [...box.querySelectorAll('.msg[id]')];

const bench = {
  async opening(side: Side, round: number) {
    const view = await open(side, messagesOf(round));
    view.close();
    // Let the removal of the list be painted now, so that its work doesn't fall into the next
    // measurement.
    await drawn();
    return view.time;
  },

  /** Scrolls up fast and counts the frames in which part of the view is empty. */
  async blankFrames(side: Side) {
    const view = await open(side, messagesOf(-1));
    await drawn();
    let blank = 0;
    let way = 0;
    for (let n = 0; n < FRAMES; n += 1) {
      // Measure from the end of the content, because rows that get their real height above the
      // view change `scrollTop` without any visible movement. If the height is 100,000 and the
      // position falls from 99,200 to 98,300, the distance grows from 800 to 1,700, which adds 900
      // to the way.
      const before = view.box.scrollHeight - view.box.scrollTop;
      view.box.scrollTop -= FAST_PX;
      await drawn();
      way += view.box.scrollHeight - view.box.scrollTop - before;
      const edge = view.box.getBoundingClientRect();
      const first = rowsOf(view.box).find((row) => row.getBoundingClientRect().bottom > edge.top);
      // Without any row that reaches below the upper edge, the whole view counts as empty.
      const gap = first ? first.getBoundingClientRect().top - edge.top : edge.height;
      if (gap > 60) blank += 1;
    }
    view.close();
    return { blank, frames: FRAMES, way: Math.round(way) };
  },

  /** Returns how far a visible row moves when older messages are added above it, in px. */
  async jump(side: Side) {
    const view = await open(side, messagesOf(-2, OLDER));
    view.box.scrollTop -= 1500;
    for (let n = 0; n < 10; n += 1) await drawn();
    const top = view.box.getBoundingClientRect().top;
    const row = rowsOf(view.box).find((one) => one.getBoundingClientRect().bottom > top)!;
    const before = row.getBoundingClientRect().top;
    view.show(messagesOf(-2));
    // Keep the largest deviation of ten frames, so that a jump which the list corrects a frame
    // later still counts.
    let most = 0;
    for (let n = 0; n < 10; n += 1) {
      await drawn();
      // Look the row up again by its id, because the list may have replaced its element.
      most = Math.max(most, Math.abs(document.getElementById(row.id)!.getBoundingClientRect().top - before));
    }
    view.close();
    return Math.round(most * 10) / 10;
  },
};

export type ConversationBench = typeof bench;

Object.assign(window, { conversation: bench });
