import { useEffect, useRef, useState } from 'react';

/** Whoever writes pauses soon, and loses not a letter until then. */
const PAUSE_MS = 1000;
/** Nobody answers sooner. */
const NOTICE_MS = 700;

/** Whether the person has stopped typing since this came. */
export function usePauseFor(id: string | undefined): boolean {
  const typedAt = useRef(Number.NEGATIVE_INFINITY);
  const [ready, setReady] = useState<string>();
  useEffect(() => {
    const note = () => {
      typedAt.current = performance.now();
    };
    window.addEventListener('keydown', note, true);
    return () => window.removeEventListener('keydown', note, true);
  }, []);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const look = () => {
      const left = typedAt.current + PAUSE_MS - performance.now();
      if (left <= 0) setReady(id);
      else timer = setTimeout(look, left);
    };
    look();
    return () => clearTimeout(timer);
  }, [id]);
  return id !== undefined && ready === id;
}

/** Drops the keys of someone who types on, in another app until now, and hasn't noticed what has appeared. */
export function useUnnoticedKeys(): void {
  useEffect(() => {
    const ending = new AbortController();
    const { signal } = ending;
    let last = performance.now();
    const hear = (event: KeyboardEvent) => {
      if (performance.now() - last >= NOTICE_MS) return ending.abort();
      last = performance.now();
      event.preventDefault();
      event.stopImmediatePropagation();
    };
    // The window may come forward only after a while.
    const notice = () => {
      last = performance.now();
    };
    window.addEventListener('keydown', hear, { capture: true, signal });
    window.addEventListener('focus', notice, { signal });
    return () => ending.abort();
  }, []);
}
