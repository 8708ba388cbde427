/*
 * Shows a label with a chevron that follows `open`; the caller keeps that state and flips it in
 * `onToggle`.
 */
import { Icon } from '../icon';

interface ExpandToggleProps {
  open: boolean;
  onToggle: () => void;
  label: string;
}

export const ExpandToggle = ({ open, onToggle, label }: ExpandToggleProps) => (
  <button type="button" className="bw-expand" aria-expanded={open} onClick={onToggle}>
    {label}
    <Icon name={open ? 'chevronUp' : 'chevronDown'} size={14} />
  </button>
);
