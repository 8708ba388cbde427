import { cx } from './cx';
import { useKitText } from './texts';

interface SpinnerProps {
  size?: number;
  /** Says what is loading. An empty text hides the spinner from assistive technology. */
  label?: string;
  className?: string;
}

export function Spinner({ size = 16, label, className }: SpinnerProps) {
  const text = useKitText();
  const name = label ?? text('loading');
  return (
    <span
      className={cx('bw-spinner', className)}
      style={{ width: size, height: size }}
      {...(name ? { role: 'status', 'aria-label': name } : { 'aria-hidden': true })}
    />
  );
}
