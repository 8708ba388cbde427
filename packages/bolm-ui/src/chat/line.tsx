import type { ReactNode } from 'react';

/** A line across with words on it: a day, a count of replies. */
export const TextLine = ({ children }: { children: ReactNode }) => (
  <div className="bw-line">
    <span>{children}</span>
  </div>
);
