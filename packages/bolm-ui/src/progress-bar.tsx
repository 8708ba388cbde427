import { cx } from './cx';

/** A progress bar from 0 to 1. Without a value, it only shows that something is in progress. */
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
