/*
 * Renders the field's text in a `FieldMirror` as three slices that together are the whole text,
 * with the middle one marked.
 */
import type { RefObject } from 'react';
import { FieldMirror } from './field-mirror';

export interface UnsureText {
  text: string;
  /**
   * The range includes `from` but not `to`; equal values mark nothing.
   */
  from: number;
  to: number;
}

interface UnsureMirrorProps extends UnsureText {
  fieldRef: RefObject<HTMLTextAreaElement | null>;
}

/** Dims the dictated words that may still be corrected. */
export const UnsureMirror = ({ fieldRef, text, from, to }: UnsureMirrorProps) => (
  <FieldMirror fieldRef={fieldRef} text={text}>
    {text.slice(0, from)}
    <span className="composer-unsure">{text.slice(from, to)}</span>
    {text.slice(to)}
  </FieldMirror>
);
