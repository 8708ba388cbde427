import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { DictationNotice } from '@/voice/dictation-notices';
import { getDictationAutoSend } from '@/voice/dictation-prefs';
import { insertAtSelection, type TextSelection, unsureRange } from '@/voice/dictation-text';
import { useDictation } from '@/voice/use-dictation';
import type { UnsureText } from './unsure-mirror';
import type { Field } from './use-field';

/** Words that are spoken go where the caret was when speaking began. */
export function useComposerDictation(field: Field, place: string, send: () => void) {
  const root = useRef<HTMLDivElement>(null);
  const wave = useRef<HTMLSpanElement>(null);
  const base = useRef<{ text: string; at: TextSelection } | null>(null);
  /** The person goes on by hand: when the message is done is theirs to say. */
  const byHand = useRef(false);
  const [unsure, setUnsure] = useState<UnsureText | null>(null);
  const [notice, setNotice] = useState<DictationNotice | null>(null);
  const autoSend = useEffectEvent(send);

  const here = () => ({ text: field.text(), at: field.selection() });
  const dictation = useDictation({
    root,
    wave,
    onStart() {
      base.current = here();
      byHand.current = false;
      setNotice(null);
      setUnsure(null);
      field.setText(base.current.text, base.current.at.end);
    },
    onText(words, unstable) {
      base.current ??= here();
      const { text, caret } = insertAtSelection(base.current.text, base.current.at, words);
      field.setText(text, caret);
      const range = unsureRange(caret, unstable);
      setUnsure(range && { text, ...range });
    },
    onCancel() {
      if (base.current) field.setText(base.current.text, base.current.at.end);
      setUnsure(null);
    },
    onNotice: setNotice,
    onDone(hasText) {
      setUnsure(null);
      // The last words are in the field by then.
      if (hasText && !byHand.current && getDictationAutoSend()) setTimeout(autoSend);
    },
  });

  const forget = () => {
    dictation.detach(true);
    base.current = null;
    setNotice(null);
    setUnsure(null);
  };
  const left = useEffectEvent(forget);
  // At once, with the text of the new place: not a word may follow there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is said belongs to one place
  useLayoutEffect(() => () => left(), [place]);

  return {
    root,
    wave,
    dictation,
    unsure: dictation.active ? unsure : null,
    notice: dictation.active ? null : notice,
    forget,
    /** The person types: what was said so far stays, what still comes goes to the new caret. */
    typed() {
      if (notice && !notice.kept) setNotice(null);
      if (!dictation.active && !notice?.kept) return;
      setUnsure(null);
      if (dictation.phase !== 'starting') byHand.current = true;
      if (dictation.phase === 'recording') dictation.detach();
      dictation.rebase();
      base.current = here();
    },
  };
}
