import { useEffect } from 'react';

/** Nobody answers sooner. */
const NOTICE_MS = 700;
/** What answers a question. */
const ANSWERS = ['Enter', ' ', 'Escape'];
/** What only scrolls its text. */
const READS = /^(?:Arrow|Page)|^(?:Home|End)$/;

const drop = (event: KeyboardEvent) => {
  event.preventDefault();
  event.stopImmediatePropagation();
};

/** An answer that comes twice, or as the question goes by itself, must not send what the person was writing before. */
function dropLateAnswers(): void {
  const hear = (event: KeyboardEvent) => ANSWERS.includes(event.key) && drop(event);
  window.addEventListener('keydown', hear, true);
  setTimeout(() => window.removeEventListener('keydown', hear, true), NOTICE_MS);
}

/**
 * Drops the keys of someone who types on, in another app until now, and hasn't noticed what has appeared; afterwards
 * those of someone who hasn't noticed that it has gone.
 */
export function useUnnoticedKeys(): void {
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
    // The window may come forward only after a while.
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
