import type { ReactNode } from 'react';

/** A horizontal line with text in its middle, such as a date or the number of replies. */
export const TextLine = ({ children }: { children: ReactNode }) => (
  <div className="bw-line">
    <span>{children}</span>
  </div>
);
