import { Listeners } from 'bolm-ui/listeners';
import { type RefObject, useCallback, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { isKnownHandle } from '@/ui/people';
import { hasMention, isComplete, mentionQueryAt, type OpenMention } from './mentions';
import { changeBetween } from './text-change';
import { codePointLength, isTooLong } from './text-limit';

/** What the composer's look depends on. It stays identical while it is equal: most keys redraw nothing. */
export interface FieldView {
  /** The length of a text that is too long. */
  tooLong: number | null;
  /** The whole text while it holds a mention, since mentions are drawn. */
  marked: string;
}

const EMPTY: FieldView = { tooLong: null, marked: '' };

const viewOf = (text: string): FieldView => ({
  tooLong: isTooLong(text) ? codePointLength(text) : null,
  marked: hasMention(text) ? text : '',
});

export interface Field {
  ref: RefObject<HTMLTextAreaElement | null>;
  /** The latest text, also when the element has gone. */
  text: () => string;
  /** Tells the text now and with every change, without drawing anything. Gives what ends it. */
  watch: (onText: (text: string) => void) => () => void;
  /** Starts with another text, without a way back; the caret goes to the end unless told otherwise. */
  setText: (text: string, caret?: number) => void;
  /** What is selected; the end of the text while the person is elsewhere. */
  selection: () => { start: number; end: number };
  /** Replaces a stretch as if typed, so that it can be undone. */
  replace: (start: number, end: number, insert: string) => void;
  /** Makes the text another one in one step that can be undone. */
  rewrite: (text: string) => void;
  /** At once, or when an input method has put down what the person composes: it would lose that. */
  whenComposed: (act: () => void) => void;
  focus: () => void;
  /** Reads what the person has just done to the field. */
  changed: (isUndo?: boolean) => void;
  /** The caret has moved. */
  moved: () => void;
  closeMention: () => void;
}

/**
 * Undo would mix pieces of the old text into the new one, even those of another conversation. An element that
 * is put in anew has nothing to undo.
 */
function forgetEdits(element: HTMLElement): void {
  const { parentNode, nextSibling } = element;
  const focused = document.activeElement === element;
  element.remove();
  parentNode?.insertBefore(element, nextSibling);
  if (focused) element.focus({ preventScroll: true });
}

/** The text lives in the element itself: nothing above it is drawn again for a key. */
export function useField(): { field: Field; view: FieldView; mention: OpenMention | null } {
  const ref = useRef<HTMLTextAreaElement>(null);
  const text = useRef('');
  const [watchers] = useState(() => new Listeners<[text: string]>('composer text'));
  const edited = useRef(false);
  const isReplacing = useRef(false);
  /** Where the person was when a stretch was replaced, by the length of the text and the stretch. */
  const carets = useRef(new Map<string, [start: number, end: number]>());
  const shown = useRef(EMPTY);
  const [view, setView] = useState(EMPTY);
  const open = useRef<OpenMention | null>(null);
  const [mention, setMention] = useState<OpenMention | null>(null);

  const openMention = useCallback((next: OpenMention | null) => {
    const last = open.current;
    if (last?.start === next?.start && last?.query === next?.query) return;
    open.current = next;
    setMention(next);
  }, []);

  const take = useCallback(
    (next: string) => {
      text.current = next;
      watchers.tell(next);
      const now = viewOf(next);
      const last = shown.current;
      if (now.tooLong === last.tooLong && now.marked === last.marked) return;
      shown.current = now;
      setView(now);
    },
    [watchers],
  );

  const field = useMemo<Field>(() => {
    const findMention = (isTyped: boolean) => {
      const element = ref.current;
      if (!element) return;
      const { selectionStart, selectionEnd } = element;
      const found = selectionStart === selectionEnd ? mentionQueryAt(text.current, selectionStart) : null;
      openMention(found && isComplete(text.current, found, isTyped, isKnownHandle) ? null : found);
    };
    // The caret moves also with a letter that is typed.
    const moved = () => findMention(open.current !== null);
    const stretch = (...place: number[]) => [text.current.length, ...place].join();
    const changed = (isUndo = false) => {
      const element = ref.current;
      if (!element) return;
      edited.current = true;
      take(element.value);
      // The browser selects what it brings back, and the next letter would take it away again.
      const caret = isUndo && carets.current.get(stretch(element.selectionStart, element.selectionEnd));
      if (caret) element.setSelectionRange(...caret);
      // Whoever replaces something says what becomes of a name that is being chosen.
      if (!isReplacing.current) findMention(true);
    };
    const focus = () => {
      // At once for the next key, and again after a menu that closes with this.
      ref.current?.focus();
      requestAnimationFrame(() => ref.current?.focus());
    };
    const replace = (start: number, end: number, insert: string) => {
      const element = ref.current;
      if (!element) return;
      element.focus();
      carets.current.set(stretch(start, end), [element.selectionStart, element.selectionEnd]);
      element.setSelectionRange(start, end);
      isReplacing.current = true;
      const done = insert
        ? document.execCommand('insertText', false, insert)
        : document.execCommand('delete');
      if (!done) {
        element.setRangeText(insert, start, end, 'end');
        changed();
      }
      isReplacing.current = false;
    };
    return {
      ref,
      text: () => text.current,
      watch(onText) {
        onText(text.current);
        return watchers.subscribe(onText);
      },
      setText(next, caret = next.length) {
        take(next);
        openMention(null);
        const element = ref.current;
        if (!element) return;
        if (element.value !== next) element.value = next;
        if (edited.current) forgetEdits(element);
        edited.current = false;
        carets.current.clear();
        element.setSelectionRange(caret, caret);
      },
      selection() {
        const element = ref.current;
        const end = text.current.length;
        if (!element || document.activeElement !== element) return { start: end, end };
        return { start: element.selectionStart, end: element.selectionEnd };
      },
      replace,
      rewrite(next) {
        // Only what differs: the browser takes seconds to insert some thousand lines.
        const { start, end, insert } = changeBetween(text.current, next);
        replace(start, end, insert);
        ref.current?.setSelectionRange(next.length, next.length);
        openMention(null);
      },
      whenComposed(act) {
        const element = ref.current;
        if (!element?.closest('[data-composing]')) act();
        else element.addEventListener('compositionend', () => setTimeout(act), { once: true });
      },
      focus,
      changed,
      moved,
      closeMention: () => openMention(null),
    };
  }, [take, openMention, watchers]);

  return { field, view, mention };
}

export const useIsBlank = (field: Field): boolean =>
  useSyncExternalStore(field.watch, () => field.text().trim() === '');
