import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { DictationNotice } from '@/voice/dictation-notices';
import { getDictationAutoSend } from '@/voice/dictation-prefs';
import { unsureRange } from '@/voice/dictation-text';
import { useDictation } from '@/voice/use-dictation';
import { putSpoken } from './put-spoken';
import { placeAfterEdit, type SpokenPlace, withSpoken } from './spoken-place';
import type { UnsureText } from './unsure-mirror';
import type { Field } from './use-field';

/** Inserts dictated words where the caret was when the dictation began. */
export function useComposerDictation(field: Field, place: string, send: () => void) {
  const root = useRef<HTMLDivElement>(null);
  const wave = useRef<HTMLSpanElement>(null);
  /** The text to restore if the words are discarded. Null once the person has typed. */
  const before = useRef<SpokenPlace | null>(null);
  const spoken = useRef<SpokenPlace | null>(null);
  const isPutting = useRef(false);
  /** Whether the person has typed during the dictation. The message is then not sent automatically. */
  const byHand = useRef(false);
  const [unsure, setUnsure] = useState<UnsureText | null>(null);
  const [notice, setNotice] = useState<DictationNotice | null>(null);
  const autoSend = useEffectEvent(send);

  const begin = () => {
    before.current = spoken.current = { text: field.text(), at: field.selection() };
  };
  const put = (next: SpokenPlace, follows: boolean) => {
    isPutting.current = true;
    putSpoken(field, next, follows);
    isPutting.current = false;
    spoken.current = next;
  };
  const dictation = useDictation({
    root,
    wave,
    onStart() {
      begin();
      byHand.current = false;
      setNotice(null);
      setUnsure(null);
      put(spoken.current!, true);
    },
    onText(words, unstable) {
      field.whenComposed(() => {
        const last = spoken.current;
        if (!last) return;
        const { selectionStart, selectionEnd } = field.ref.current ?? {};
        const follows = !byHand.current && selectionStart === selectionEnd && selectionEnd === last.at.end;
        const next = withSpoken(last, words, byHand.current);
        put(next, follows);
        const range = unsureRange(next.at.end, unstable);
        setUnsure(range && { text: next.text, ...range });
      });
    },
    onCancel() {
      if (before.current) put(before.current, true);
      setUnsure(null);
    },
    onNotice: setNotice,
    onDone(hasText) {
      setUnsure(null);
      // After a timeout, so that the last words are in the field.
      if (hasText && !byHand.current && getDictationAutoSend()) setTimeout(autoSend);
    },
  });

  const forget = () => {
    dictation.detach(true);
    before.current = spoken.current = null;
    setNotice(null);
    setUnsure(null);
  };
  const left = useEffectEvent(forget);
  // A layout effect, since no word must be inserted once the field shows the text of the new place.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a dictation belongs to one place
  useLayoutEffect(() => () => left(), [place]);

  return {
    root,
    wave,
    dictation,
    unsure: dictation.active ? unsure : null,
    notice: dictation.active ? null : notice,
    forget,
    /** Must be called when the person types: the words so far stay, and later ones follow them. */
    typed() {
      if (isPutting.current) return;
      if (notice && !notice.kept) setNotice(null);
      if (!spoken.current) return;
      setUnsure(null);
      if (dictation.phase === 'starting') return begin();
      byHand.current = true;
      if (dictation.phase === 'recording') dictation.detach();
      const { isUntouched, ...next } = placeAfterEdit(spoken.current, field.text(), field.selection().end);
      before.current = null;
      spoken.current = next;
      if (!isUntouched) dictation.rebase();
    },
  };
}
