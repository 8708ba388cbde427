import { Icon, type IconName } from 'bolm-ui/icon';

interface ActionProps {
  icon: IconName;
  label: string;
  onClick: () => void;
  className?: string;
  disabled?: boolean;
}

/** `onClick` may be the bridge's own, through which no event passes. */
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

/** Always in sight and always at the same place. */
export const Stop = (props: Pick<ActionProps, 'label' | 'onClick' | 'disabled'>) => (
  <Action {...props} icon="stop" className="ov-stop" />
);
