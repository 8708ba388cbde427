/** Someone thinks about the rest of a sentence. */
const THINKING_MS = 30_000;
/** Between two messages, or before the first letter of the next word. */
const BREATH_MS = 3_000;

/** Whoever writes pauses soon, and loses not a letter until then. */
const PAUSE_MS = 1000;

/** Where words are written. */
const FIELD = 'textarea,input:not([type=checkbox],[type=radio],[type=file])';

let written = 0;
let last = Number.NEGATIVE_INFINITY;
let field: Element | null = null;
let leftOff = 0;
let inWord = false;
let keyAt = Number.NEGATIVE_INFINITY;

/** The person turns to something else. Only what the page doesn't hear as a press or a key calls it. */
export function leaveOff(): void {
  inWord = false;
  leftOff += 1;
}

/** They send, close or lead elsewhere. */
const endsWord = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  ['Enter', 'Escape', 'Tab'].includes(key) || ctrlKey || metaKey || altKey;

/**
 * Follows what the person writes into the page; a dialog lies above every place, so that doesn't count. Who presses
 * into a field is about to write there, which counts like the first letter.
 */
export function watchWriting(): () => void {
  const write = (target: EventTarget | null) => {
    if (!(target instanceof Element) || target.closest('[role=dialog],[role=alertdialog]')) return;
    written += 1;
    last = performance.now();
    field = target;
    inWord = true;
  };
  const hear = (event: Event) => {
    if (event instanceof InputEvent) write(event.target);
  };
  const press = ({ target }: Event) => {
    leaveOff();
    if (target instanceof Element && target.matches(FIELD)) write(target);
  };
  const hearKey = (event: KeyboardEvent) => {
    keyAt = performance.now();
    if (endsWord(event)) inWord = false;
    if (event.key === 'Escape') leftOff += 1;
  };
  window.addEventListener('input', hear, true);
  window.addEventListener('pointerdown', press, true);
  window.addEventListener('keydown', hearKey, true);
  return () => {
    window.removeEventListener('input', hear, true);
    window.removeEventListener('pointerdown', press, true);
    window.removeEventListener('keydown', hearKey, true);
  };
}

/** Grows with every change: who remembers it can tell whether anything has been written since. */
export const writtenSoFar = (): number => written;
/** Where the person has written last. It may be gone by now. */
export const writtenField = (): Element | null => field;

/** Grows with every press and every Escape: nobody does that in the middle of a word. */
export const leftOffSoFar = (): number => leftOff;

/** Whoever writes here has neither pressed elsewhere nor sent anything since: they don't expect to find themselves elsewhere. */
export const isInWord = (element = document.activeElement): boolean => inWord && field === element;

const dictations = new Set<object>();

/** Words that are spoken into a field are written too. */
export function tellDictating(dictation: object, goesOn: boolean): void {
  if (goesOn) dictations.add(dictation);
  else dictations.delete(dictation);
}

export const isDictating = (): boolean => dictations.size > 0;

const hasText = (element: Element) => 'value' in element && String(element.value).trim() !== '';

/** The person is in the middle of it, or has only just stopped. */
export function isWriting(): boolean {
  if (isDictating()) return true;
  if (!field?.isConnected || field !== document.activeElement) return false;
  return performance.now() - last < (hasText(field) ? THINKING_MS : BREATH_MS);
}

/** For what lies above everything once it opens: waits until no key is pressed any more. Returns what ends the wait. */
export function afterPause(open: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const look = () => {
    const left = keyAt + PAUSE_MS - performance.now();
    if (left <= 0) open();
    else timer = setTimeout(look, left);
  };
  look();
  return () => clearTimeout(timer);
}
