import { useEffect } from 'react';

/** The shortest time in which a person can notice a question and answer it. */
const NOTICE_MS = 700;
/** The keys that answer a question. */
const ANSWERS = ['Enter', ' ', 'Escape'];
/** The keys that only scroll the question's text. */
const READS = /^(?:Arrow|Page)|^(?:Home|End)$/;

const drop = (event: KeyboardEvent) => {
  event.preventDefault();
  event.stopImmediatePropagation();
};

/** Ignores the answering keys briefly after a question has closed. Enter could otherwise send an unfinished message. */
function dropLateAnswers(): void {
  const hear = (event: KeyboardEvent) => ANSWERS.includes(event.key) && drop(event);
  window.addEventListener('keydown', hear, true);
  setTimeout(() => window.removeEventListener('keydown', hear, true), NOTICE_MS);
}

/**
 * Ignores keys until the person pauses, because they may still be typing and not have noticed the question. Also
 * ignores answers right after the question has closed, which the person may not have noticed either.
 */
export function useIgnoreAccidentalKeys(): void {
  useEffect(() => {
    const ending = new AbortController();
    const { signal } = ending;
    let last = performance.now();
    const hear = (event: KeyboardEvent) => {
      if (READS.test(event.key)) return;
      if (performance.now() - last >= NOTICE_MS) return ending.abort();
      last = performance.now();
      drop(event);
    };
    // The window may get the focus later than the question appears, and the person may then still be typing.
    const notice = () => {
      last = performance.now();
    };
    window.addEventListener('keydown', hear, { capture: true, signal });
    window.addEventListener('focus', notice, { signal });
    return () => {
      ending.abort();
      dropLateAnswers();
    };
  }, []);
}
