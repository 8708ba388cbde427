/*
 * Renders a heading button that carries the name and count, and below it the cards while the
 * section is unfolded. It holds no fold state of its own: the parent passes `folded` and has to
 * change it in `onToggle`, or a click shows no effect.
 */
import { Icon } from 'bolm-ui/icon';
import { type ReactNode, useId } from 'react';
import type { BoardState } from '@/lib/records/board';

interface BoardStateSectionProps {
  state: BoardState;
  name: string;
  count: number;
  folded: boolean;
  onToggle: () => void;
  children: ReactNode;
}

/** The cards of one state: a column if several fit beside each other, otherwise a section of the page. */
export function BoardStateSection(props: BoardStateSectionProps) {
  const { state, name, count, folded, onToggle, children } = props;
  // Links the button to the body through `aria-controls`. The link is dropped while folded,
  // because the body is then not rendered.
  const id = useId();
  return (
    <section className="bd-section" aria-label={name} data-state={state} data-folded={folded || undefined}>
      <h2>
        <button
          type="button"
          aria-expanded={!folded}
          aria-controls={folded ? undefined : id}
          onClick={onToggle}
        >
          <i aria-hidden />
          <span className="bd-cut">{name}</span>
          <span className="ar-count">{count}</span>
          <Icon name={folded ? 'chevronRight' : 'chevronDown'} size={14} />
        </button>
      </h2>
      {!folded && (
        <div id={id} className="bd-section-body bw-scroll">
          {children}
        </div>
      )}
    </section>
  );
}
