import { cx } from './cx';

/** A bar from 0 to 1; without a value it only says that something is going on. */
export function ProgressBar({
  value,
  label,
  className,
}: {
  value?: number;
  label: string;
  className?: string;
}) {
  const part = value === undefined || Number.isNaN(value) ? undefined : Math.min(1, Math.max(0, value));
  return (
    <div
      className={cx('bw-progress', className)}
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={part === undefined ? undefined : Math.round(part * 100)}
      data-open={part === undefined || undefined}
    >
      <span style={part === undefined ? undefined : { scale: `${part} 1` }} />
    </div>
  );
}
