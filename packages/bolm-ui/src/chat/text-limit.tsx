import { type ReactNode, useState } from 'react';
import { useKitText } from '../texts';
import { ExpandToggle } from './expand-toggle';

/** More than anybody writes by hand. */
const PIECE = 150_000;

/**
 * How much of a text from anyone is drawn, and the button that draws another piece of it: millions of characters
 * at once stop the page for seconds.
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
