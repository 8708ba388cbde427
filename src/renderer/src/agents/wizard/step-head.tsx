/*
 * Gives a step its heading. The wizard's section is labelled by the id `wiz-question`.
 */
import type { ReactNode } from 'react';

export const StepHead = ({ title, children }: { title: ReactNode; children?: ReactNode }) => (
  <header className="wiz-head">
    <h3 id="wiz-question">{title}</h3>
    {children && <p>{children}</p>}
  </header>
);
