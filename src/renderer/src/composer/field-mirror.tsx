import { useFieldScroll } from 'bolm-ui/field-scroll';
import type { ReactNode, RefObject } from 'react';

interface FieldMirrorProps {
  fieldRef: RefObject<HTMLTextAreaElement | null>;
  text: string;
  /** The text with its formatting. */
  children: ReactNode;
}

/** Shows formatted text behind the field, whose own letters are transparent. */
export const FieldMirror = ({ fieldRef, text, children }: FieldMirrorProps) => (
  <div ref={useFieldScroll(fieldRef)} className="composer-mirror bw-scroll" aria-hidden>
    {children}
    {/* An empty last line would have no height. */}
    {text.endsWith('\n') && ' '}
  </div>
);
