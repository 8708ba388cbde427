import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';

interface FieldMirrorProps {
  fieldRef: RefObject<HTMLTextAreaElement | null>;
  children: ReactNode;
}

/** What is drawn behind the field in place of its own letters, scrolled as it is. */
export function FieldMirror({ fieldRef, children }: FieldMirrorProps) {
  const mirror = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = fieldRef.current;
    if (!element) return;
    const follow = () => {
      if (mirror.current) mirror.current.scrollTop = element.scrollTop;
    };
    follow();
    element.addEventListener('scroll', follow);
    return () => element.removeEventListener('scroll', follow);
  }, [fieldRef]);
  return (
    <div ref={mirror} className="composer-mirror bw-scroll" aria-hidden>
      {children}
    </div>
  );
}
