import { type MouseEvent, type ReactNode, useId } from 'react';
import { cx } from './cx';
import { Icon } from './icon';
import { RowExplanation } from './row-explanation';
import { Switch } from './switch';
import { Tooltip } from './tooltip';

interface CommonProps {
  title: ReactNode;
  sub?: ReactNode;
  subTone?: 'err';
  lead?: ReactNode;
  end?: ReactNode;
  look?: 'card' | 'plain';
  className?: string;
  /** Accessible name, if `title` and `sub` aren't enough. */
  label?: string;
  tip?: string;
}

type ListRowProps = CommonProps &
  (
    | { variant: 'field'; htmlFor?: string }
    | {
        variant: 'item' | 'line';
        onClick?: (event: MouseEvent) => void;
        current?: boolean;
        /** Shown in grey, because it is switched off. */
        off?: boolean;
      }
    | { variant: 'add'; onClick?: () => void; disabled?: boolean }
    | {
        variant: 'nav';
        onClick?: () => void;
        valueTone?: 'err';
        tour?: string;
        /** The row opens something outside the app. */
        external?: boolean;
      }
    | { variant: 'switch'; on: boolean; onChange: (on: boolean) => void; disabled?: boolean }
  );

/** A row in a list of settings or other items. Its variant decides what it does. */
export function ListRow(props: ListRowProps) {
  const { variant, title, sub, subTone, lead, end, look = 'plain', className, label, tip } = props;
  const id = useId();
  const marks = { className: cx('bw-lr', className), 'data-variant': variant, 'data-look': look };

  const Title = variant === 'field' && props.htmlFor ? 'label' : 'span';
  const words = (
    <span className="bw-lr-text">
      <Title className="bw-lr-title" htmlFor={variant === 'field' ? props.htmlFor : undefined}>
        {title}
      </Title>
      {sub && (
        <span className="bw-lr-sub" data-tone={subTone} id={`${id}-s`}>
          {sub}
        </span>
      )}
    </span>
  );
  const start = lead && <span className="bw-lr-lead">{lead}</span>;

  if (variant === 'switch') {
    const { on, onChange, disabled } = props;
    const row = (
      // A click anywhere in the row toggles the switch. The keyboard and assistive technology use the switch itself.
      // biome-ignore lint/a11y/noLabelWithoutControl: the switch inside is its control
      <label {...marks} data-disabled={disabled || undefined}>
        {start}
        {words}
        <Switch on={on} onChange={onChange} disabled={disabled} label={label} />
      </label>
    );
    // The tooltip is at the side, so that it doesn't cover the rows above and below.
    return tip ? (
      <Tooltip label={tip} side="left">
        {row}
      </Tooltip>
    ) : (
      row
    );
  }

  if (variant === 'add' || variant === 'nav') {
    const button = (
      <button
        type="button"
        {...marks}
        onClick={() => props.onClick?.()}
        aria-label={label}
        disabled={variant === 'add' ? props.disabled : undefined}
        data-tour={variant === 'nav' ? props.tour : undefined}
      >
        {start}
        {words}
        {end && (
          <span className="bw-lr-end" data-tone={variant === 'nav' ? props.valueTone : undefined}>
            {end}
          </span>
        )}
        {variant === 'nav' && (
          <Icon name={props.external ? 'external' : 'chevronRight'} size={14} className="bw-lr-chevron" />
        )}
      </button>
    );
    return tip ? <Tooltip label={tip}>{button}</Tooltip> : button;
  }

  const tail = end && <span className="bw-lr-end">{end}</span>;
  if (variant === 'field') {
    return (
      <div {...marks}>
        {start}
        {words}
        <RowExplanation value={sub ? `${id}-s` : undefined}>{tail}</RowExplanation>
      </div>
    );
  }

  const { onClick, current, off } = props;
  const state = { 'data-off': off || undefined, 'aria-current': current || undefined };
  if (!onClick) {
    const row = (
      <div {...marks} {...state}>
        {start}
        {words}
        {tail}
      </div>
    );
    return tip ? <Tooltip label={tip}>{row}</Tooltip> : row;
  }
  const main = (
    <button type="button" className="bw-lr-main" onClick={onClick} aria-label={label}>
      {start}
      {words}
    </button>
  );
  return (
    // The controls at the end are outside the row's own button, because buttons can't be nested.
    <div {...marks} {...state} data-action>
      {tip ? <Tooltip label={tip}>{main}</Tooltip> : main}
      {tail}
    </div>
  );
}
