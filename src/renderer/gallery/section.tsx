/*
 * Gives the samples their common layout: a titled section whose rows pair a component name with
 * its samples.
 */
import type { ReactNode } from 'react';

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="gl-section">
      <h2>{title}</h2>
      {children}
    </section>
  );
}

/** A row with the states of one component. */
export function Line({ name, children, wide }: { name: string; children: ReactNode; wide?: boolean }) {
  // `undefined` makes React omit `data-wide`; false would be written as the text "false".
  return (
    <div className="gl-line" data-wide={wide || undefined}>
      <span className="gl-name">{name}</span>
      <div className="gl-states">{children}</div>
    </div>
  );
}
