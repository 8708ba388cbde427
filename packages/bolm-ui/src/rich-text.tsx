import { Fragment } from 'react';

/** Draws a text whose parts in double square brackets are set off. */
export function RichText({ text }: { text: string }) {
  return text.split(/\[\[(.*?)\]\]/).map((part, i) =>
    i % 2 ? (
      <strong key={i} className="bw-strong">
        {part}
      </strong>
    ) : (
      <Fragment key={i}>{part}</Fragment>
    ),
  );
}
