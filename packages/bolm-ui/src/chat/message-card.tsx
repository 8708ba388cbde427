/*
 * Frames a title with optional art, status, facts, body, note and actions, and leaves out the
 * wrapper of each part that isn't given. It holds no state of its own: `emphasis`, `statusTone`
 * and `state` only become data attributes for styling.
 */
import { type ReactNode, useId } from 'react';
import { cx } from '../cx';
import { Icon, type IconProps } from '../icon';
import { LongText } from './text-limit';

interface CardFact {
  /**
   * The visible term, not a React key. As it can be any node, rows are keyed by position, so text
   * expanded in a `LongText` stays with the position if the facts are reordered.
   */
  key: ReactNode;
  /**
   * A string goes through `LongText`, which shortens very long text. Other nodes are rendered as
   * they are.
   */
  value: ReactNode;
  icon?: IconProps['name'];
  mono?: boolean;
}

interface MessageCardProps {
  /** Accessible name of the card. Without it, the title. */
  label?: string;
  art?: ReactNode;
  title: ReactNode;
  /** The current state, shown below the title. */
  status?: ReactNode;
  statusTone?: 'ok' | 'warn' | 'error' | 'accent';
  facts?: readonly CardFact[];
  children?: ReactNode;
  note?: ReactNode;
  actions?: ReactNode;
  /** `strong`: the card waits for the person. `quiet`: nothing more is to be done. */
  emphasis?: 'strong' | 'quiet';
  /**
   * Ends up in `data-status`, whereas `status` is the text that people see.
   */
  state?: string;
  className?: string;
}

/** The common frame of everything in a conversation that is more than text. */
export function MessageCard(props: MessageCardProps) {
  const { label, art, title, status, statusTone, facts, children, note, actions } = props;
  const { emphasis, state, className } = props;
  // Names the card by its title only if `label` is missing, because `aria-labelledby` would
  // override `aria-label`.
  const titleId = useId();
  return (
    <article
      className={cx('bw-card', className)}
      aria-label={label}
      aria-labelledby={label ? undefined : titleId}
      data-emphasis={emphasis}
      data-status={state}
    >
      <header className="bw-card-head">
        {art && <span className="bw-card-art">{art}</span>}
        <div className="bw-card-titles">
          <p id={titleId} className="bw-card-title">
            {title}
          </p>
          {status && (
            <p className="bw-card-status" data-tone={statusTone}>
              {status}
            </p>
          )}
        </div>
      </header>
      {facts && facts.length > 0 && (
        <dl className="bw-card-facts">
          {facts.map((fact, i) => (
            <div key={i}>
              <dt>
                {fact.icon && <Icon name={fact.icon} size={14} />}
                {fact.key}
              </dt>
              <dd data-mono={fact.mono || undefined}>
                {typeof fact.value === 'string' ? <LongText text={fact.value} /> : fact.value}
              </dd>
            </div>
          ))}
        </dl>
      )}
      {children && <div className="bw-card-body">{children}</div>}
      {note && <p className="bw-card-note">{note}</p>}
      {actions && <footer className="bw-card-foot">{actions}</footer>}
    </article>
  );
}
