import { cx } from './cx';
import { Icon, type IconName } from './icon';
import { Tooltip } from './tooltip';

const LOGOS: Record<string, IconName> = { zavi: 'sparkle', claude_code: 'terminal', codex: 'code' };

export interface RuntimeLogoProps {
  id: string | null | undefined;
  size?: number;
  className?: string;
}

export function RuntimeLogo({ id, size = 20, className }: RuntimeLogoProps) {
  const runtime = id || 'zavi';
  return (
    <span
      className={cx('bw-runtime', className)}
      data-runtime={runtime}
      style={{ width: size, height: size, borderRadius: Math.round(size * 0.3) }}
      aria-hidden
    >
      <Icon name={LOGOS[runtime] ?? 'bolt'} size={Math.round(size * 0.64)} />
    </span>
  );
}

/** The small mark behind an agent's name that tells what it runs on. */
export function RuntimeBadge({ id, size = 14, label }: RuntimeLogoProps & { label: string }) {
  return (
    <Tooltip label={label}>
      <span className="bw-runtime-badge" role="img" aria-label={label}>
        <RuntimeLogo id={id} size={size} />
      </span>
    </Tooltip>
  );
}
