/** How long the person counts as writing after the last edit if the field has text: they may be thinking. */
const THINKING_MS = 30_000;
/** How long the person counts as writing after the last edit if the field is empty, for example between messages. */
const EMPTY_PAUSE_MS = 3_000;

/** How long no key must be pressed before a dialog may open by itself. */
const KEY_PAUSE_MS = 1000;

const TEXT_FIELD = 'textarea,input:not([type=checkbox],[type=radio],[type=file])';

let writeCount = 0;
let lastWriteAt = Number.NEGATIVE_INFINITY;
let field: Element | null = null;
let leaveCount = 0;
let inWord = false;
let lastKeyAt = Number.NEGATIVE_INFINITY;

/**
 * Notes that the person turns to something else. Clicks in the page and Escape are noticed automatically. Code that
 * handles anything else, such as a click on a notification, has to call this function.
 */
export function noteStoppedWriting(): void {
  inWord = false;
  leaveCount += 1;
}

/** Returns whether the key press sends the text, closes something or leads elsewhere. */
const endsWord = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  ['Enter', 'Escape', 'Tab'].includes(key) || ctrlKey || metaKey || altKey;

/**
 * Starts to track where and when the person writes. A click into a text field counts as writing, because the person is
 * about to write there. Dialogs don't count, because views that open behind them don't interrupt the person.
 */
export function watchWriting(): () => void {
  const write = (target: EventTarget | null) => {
    if (!(target instanceof Element) || target.closest('[role=dialog],[role=alertdialog]')) return;
    writeCount += 1;
    lastWriteAt = performance.now();
    field = target;
    inWord = true;
  };
  const onInput = (event: Event) => {
    if (event instanceof InputEvent) write(event.target);
  };
  const onPointerDown = ({ target }: Event) => {
    noteStoppedWriting();
    if (target instanceof Element && target.matches(TEXT_FIELD)) write(target);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    lastKeyAt = performance.now();
    if (endsWord(event)) inWord = false;
    if (event.key === 'Escape') leaveCount += 1;
  };
  window.addEventListener('input', onInput, true);
  window.addEventListener('pointerdown', onPointerDown, true);
  window.addEventListener('keydown', onKeyDown, true);
  return () => {
    window.removeEventListener('input', onInput, true);
    window.removeEventListener('pointerdown', onPointerDown, true);
    window.removeEventListener('keydown', onKeyDown, true);
  };
}

/** Returns a counter of edits. Callers compare two values to find out whether anything was written in between. */
export const editCount = (): number => writeCount;
/** Returns the field in which the person wrote last. It may have been removed from the page. */
export const lastEditedField = (): Element | null => field;

/** Returns a counter of clicks and Escape presses, with which the person stops writing where they were. */
export const stoppedWritingCount = (): number => leaveCount;

/**
 * Returns whether the person wrote in the element last, and hasn't clicked elsewhere or sent the text since. They don't
 * expect the focus to move then.
 */
export const isFieldInUse = (element = document.activeElement): boolean => inWord && field === element;

const dictations = new Set<object>();

/** Notes that a dictation has started or ended. The person counts as writing during it. */
export function setDictating(dictation: object, goesOn: boolean): void {
  if (goesOn) dictations.add(dictation);
  else dictations.delete(dictation);
}

export const isDictating = (): boolean => dictations.size > 0;

/** Returns whether the element is a text field that isn't empty. */
export const hasText = (element: Element): boolean =>
  element.matches(TEXT_FIELD) && (element as HTMLInputElement).value.trim() !== '';

/**
 * Returns whether the person is writing in this part of the page, or stopped only a moment ago. They may have gone on to
 * another control of it.
 */
export function isWritingIn(part: Element): boolean {
  if (!field || !part.contains(field) || !part.contains(document.activeElement)) return false;
  return performance.now() - lastWriteAt < (hasText(field) ? THINKING_MS : EMPTY_PAUSE_MS);
}

/** Returns whether the person is writing or dictating, or stopped writing only a moment ago. */
export const isWriting = (): boolean => isDictating() || (field?.isConnected === true && isWritingIn(field));

/**
 * Calls `open` once the person pauses typing, so that a dialog that opens by itself doesn't catch their key presses.
 * Returns a function that cancels this.
 */
export function afterTypingPause(open: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const check = () => {
    const remaining = lastKeyAt + KEY_PAUSE_MS - performance.now();
    if (remaining <= 0) open();
    else timer = setTimeout(check, remaining);
  };
  check();
  return () => clearTimeout(timer);
}
