import { type ReactNode, useState } from 'react';
import { useKitText } from '../texts';
import { ExpandToggle } from './expand-toggle';

/** The number of characters that are shown at first, and added by each click on "more". */
const PIECE = 150_000;

/**
 * Returns how many characters of a text to render, and a button that shows more. Rendering millions of characters
 * at once would block the page for seconds.
 */
export function useTextLimit(text: string): [limit: number, more: ReactNode] {
  const [limit, setLimit] = useState(PIECE);
  const label = useKitText()('more');
  const more = text.length > limit && (
    <ExpandToggle open={false} label={label} onToggle={() => setLimit(limit + PIECE)} />
  );
  return [limit, more];
}

export function LongText({ text }: { text: string }) {
  const [limit, more] = useTextLimit(text);
  return (
    <>
      {text.slice(0, limit)}
      {more}
    </>
  );
}
