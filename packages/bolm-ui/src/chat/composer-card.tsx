/*
 * Lays out the message field with attachments above it and a bar of tools and buttons below, and
 * provides the button that sends or stops. The card just arranges what it is given, and the parent
 * decides the button's mode and what a click does.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cx } from '../cx';
import { Icon, type IconProps } from '../icon';
import { Tooltip } from '../tooltip';

interface ComposerCardProps extends Omit<ComponentProps<'div'>, 'children'> {
  /** The text field. */
  children: ReactNode;
  attachments?: ReactNode;
  tools?: ReactNode;
  end?: ReactNode;
  send?: ReactNode;
  /** The person is dictating. */
  listening?: boolean;
  /** Only the text field is ready: the bar below it looks as usual but ignores clicks. */
  fieldOnly?: boolean;
}

export function ComposerCard(props: ComposerCardProps) {
  // What remains in `rest` goes to the outer element first, so a caller can add handlers but can't
  // replace `data-listening`.
  const { children, attachments, tools, end, send, listening, fieldOnly, className, ...rest } = props;
  return (
    <div {...rest} className={cx('bw-composer', className)} data-listening={listening || undefined}>
      {attachments}
      <div className="bw-composer-field">{children}</div>
      <div className="bw-composer-bar" inert={fieldOnly}>
        <div className="bw-composer-tools">{tools}</div>
        {end}
        {send}
      </div>
    </div>
  );
}

interface SendButtonProps {
  /**
   * `idle` keeps the send icon but ignores clicks; `send` and `stop` both call the same `onClick`,
   * so the caller has to tell them apart.
   */
  mode: 'send' | 'stop' | 'idle';
  label: string;
  shortcut?: string;
  onClick: () => void;
}

export function SendButton({ mode, label, shortcut, onClick }: SendButtonProps) {
  const icon: IconProps['name'] = mode === 'stop' ? 'stop' : 'send';
  return (
    <Tooltip label={label} shortcut={shortcut}>
      <button
        type="button"
        className="bw-send"
        data-mode={mode}
        aria-label={label}
        // Not `disabled`: a disabled button wouldn't show its tooltip.
        aria-disabled={mode === 'idle' || undefined}
        onClick={() => mode !== 'idle' && onClick()}
      >
        <Icon
          name={icon}
          size={mode === 'stop' ? 12 : 16}
          className={mode === 'stop' ? 'bw-filled' : undefined}
        />
      </button>
    </Tooltip>
  );
}
