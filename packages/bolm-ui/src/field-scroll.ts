import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Returns a `ref` for an element behind a text field, which then scrolls with the field. */
export function useFieldScroll(fieldRef: RefObject<HTMLElement | null>): RefObject<HTMLDivElement | null> {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const field = fieldRef.current;
    if (!field) return;
    const follow = () => {
      if (box.current) box.current.scrollTop = field.scrollTop;
    };
    follow();
    field.addEventListener('scroll', follow);
    return () => field.removeEventListener('scroll', follow);
  }, [fieldRef]);
  return box;
}
