/*
 * Renders a button for jumping down, or nothing while `visible` is false. With new messages, it
 * also shows `countLabel` and puts it first in the accessible name.
 */
import { Icon } from '../icon';
import { Tooltip } from '../tooltip';

interface JumpPillProps {
  visible: boolean;
  /** The number of new messages below. */
  count?: number;
  label: string;
  countLabel?: string;
  shortcut?: string;
  onClick: () => void;
}

export function JumpPill({ visible, count = 0, label, countLabel, shortcut, onClick }: JumpPillProps) {
  if (!visible) return null;
  // The number itself is never rendered, so `countLabel` must already contain it.
  const hasNew = count > 0 && countLabel;
  return (
    <Tooltip label={label} shortcut={shortcut}>
      <button
        type="button"
        className="bw-jump"
        data-news={hasNew ? true : undefined}
        aria-label={hasNew ? `${countLabel}, ${label}` : label}
        onClick={onClick}
      >
        {hasNew && countLabel}
        <Icon name="arrowDown" size={16} />
      </button>
    </Tooltip>
  );
}
