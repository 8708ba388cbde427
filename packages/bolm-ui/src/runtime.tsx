/*
 * Draws the logo of an agent's runtime, alone or as a badge with a tooltip. The bare logo is
 * hidden from assistive technology, so the badge puts the accessible name on an element around it.
 */
import { Icon, type IconName } from './icon';
import { Tooltip } from './tooltip';

/**
 * A runtime that is missing here gets the `bolt` icon.
 */
const LOGOS: Record<string, IconName> = { claude_code: 'terminal', codex: 'code' };

/** Zavi's logo, the head of its mascot. */
const CatHead = ({ size }: { size: number }) => (
  <svg width={size} height={size} viewBox="0 0 16 16" fill="currentColor" aria-hidden>
    <path d="M2.7 3c.1-.7.8-.9 1.3-.5l2 1.7c1.3-.3 2.7-.3 4 0l2-1.7c.5-.4 1.2-.2 1.3.5.4 2 .7 3.8.5 5.4-.4 3.3-2.8 5.1-5.8 5.1S2.6 11.7 2.2 8.4C2 6.8 2.3 5 2.7 3Z" />
  </svg>
);

interface RuntimeLogoProps {
  id: string | null | undefined;
  size?: number;
}

export function RuntimeLogo({ id, size = 20 }: RuntimeLogoProps) {
  // An empty id counts as missing too.
  const runtime = id || 'zavi';
  // Corners and picture scale with the size: 20 gives a radius of 6 and a picture of 13, 14 gives
  // 4 and 9.
  return (
    <span
      className="bw-runtime"
      data-runtime={runtime}
      style={{ width: size, height: size, borderRadius: Math.round(size * 0.3) }}
      aria-hidden
    >
      {runtime === 'zavi' ? (
        <CatHead size={Math.round(size * 0.64)} />
      ) : (
        <Icon name={LOGOS[runtime] ?? 'bolt'} size={Math.round(size * 0.64)} />
      )}
    </span>
  );
}

/** The small logo after an agent's name that shows its runtime. */
export function RuntimeBadge({ id, size = 14, label }: RuntimeLogoProps & { label: string }) {
  return (
    <Tooltip label={label}>
      <span className="bw-runtime-badge" role="img" aria-label={label}>
        <RuntimeLogo id={id} size={size} />
      </span>
    </Tooltip>
  );
}
