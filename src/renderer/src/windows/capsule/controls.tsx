import { Icon, type IconName } from 'bolm-ui/icon';

interface ActionProps {
  icon: IconName;
  label: string;
  onClick: () => void;
  className?: string;
  disabled?: boolean;
}

/** Calls `onClick` without the event: it may be a bridge function, which can't receive one. */
export const Action = ({ icon, label, onClick, className = 'ov-action', disabled }: ActionProps) => (
  <button
    type="button"
    className={className}
    aria-label={label}
    title={label}
    disabled={disabled}
    onClick={() => onClick()}
  >
    <Icon name={icon} size={className === 'ov-stop' ? 12 : 14} />
  </button>
);

/** The button that stops an agent. It is always visible and always in the same place. */
export const Stop = (props: Pick<ActionProps, 'label' | 'onClick' | 'disabled'>) => (
  <Action {...props} icon="stop" className="ov-stop" />
);
