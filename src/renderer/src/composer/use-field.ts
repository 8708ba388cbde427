import { Listeners } from 'bolm-ui/listeners';
import { type RefObject, useCallback, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { isKnownHandle } from '@/ui/people';
import { hasMention, isComplete, mentionQueryAt, type OpenMention } from './mentions';
import { changeBetween } from './text-change';
import { codePointLength, isTooLong } from './text-limit';

/** The state that the composer renders. Replaced only if a value changes, so most key presses render nothing. */
export interface FieldView {
  /** The text's length if it is too long, else null. */
  tooLong: number | null;
  /** The whole text if it contains a mention, which is shown in colour; else an empty string. */
  marked: string;
}

const EMPTY: FieldView = { tooLong: null, marked: '' };

const viewOf = (text: string): FieldView => ({
  tooLong: isTooLong(text) ? codePointLength(text) : null,
  marked: hasMention(text) ? text : '',
});

export interface Field {
  ref: RefObject<HTMLTextAreaElement | null>;
  /** Returns the latest text, even after the element has been removed. */
  text: () => string;
  /** Calls `onText` now and on every change, without a render. Returns the unsubscribe function. */
  watch: (onText: (text: string) => void) => () => void;
  /** Sets another text, which can't be undone. By default, the caret goes to its end. */
  setText: (text: string, caret?: number) => void;
  /** Returns the selection, or the end of the text if the field doesn't have the focus. */
  selection: () => { start: number; end: number };
  /** Replaces a part of the text as if typed, so that it can be undone. */
  replace: (start: number, end: number, insert: string) => void;
  /** Replaces the whole text in one step that can be undone. */
  rewrite: (text: string) => void;
  /** Calls `act` now, or after a running composition: a change before its end would lose the composed text. */
  whenComposed: (act: () => void) => void;
  focus: () => void;
  /** Must be called after the person has edited the text in the element. */
  changed: (isUndo?: boolean) => void;
  /** Must be called after the caret has moved. */
  moved: () => void;
  closeMention: () => void;
}

/**
 * Clears the undo history by removing the element and inserting it again. Otherwise, undo would mix parts of the old
 * text into the new one, even from another conversation.
 */
function forgetEdits(element: HTMLElement): void {
  const { parentNode, nextSibling } = element;
  const focused = document.activeElement === element;
  element.remove();
  parentNode?.insertBefore(element, nextSibling);
  if (focused) element.focus({ preventScroll: true });
}

/** Keeps the text in the element itself, so that a key press doesn't render the components above it. */
export function useField(): { field: Field; view: FieldView; mention: OpenMention | null } {
  const ref = useRef<HTMLTextAreaElement>(null);
  const text = useRef('');
  const [watchers] = useState(() => new Listeners<[text: string]>('composer text'));
  const edited = useRef(false);
  const isReplacing = useRef(false);
  /** The selection before each replacement, by the length of the text and the replaced range. */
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
      watchers.notify(next);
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
    // Typing moves the caret too: while the list of names is open, every move counts as typing.
    const moved = () => findMention(open.current !== null);
    const stretch = (...place: number[]) => [text.current.length, ...place].join();
    const changed = (isUndo = false) => {
      const element = ref.current;
      if (!element) return;
      edited.current = true;
      take(element.value);
      // After an undo, the browser selects the restored text, and the next letter would replace it.
      const caret = isUndo && carets.current.get(stretch(element.selectionStart, element.selectionEnd));
      if (caret) element.setSelectionRange(...caret);
      // During a replacement, its caller decides whether the list of names stays open.
      if (!isReplacing.current) findMention(true);
    };
    const focus = () => {
      // Immediately, for the next key press, and again in the next frame, since a closing menu may take the focus.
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
        // Replaces only the difference: the browser needs seconds to insert some thousand lines.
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
