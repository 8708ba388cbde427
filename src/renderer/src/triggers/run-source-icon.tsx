/*
 * Shows what started a run as an icon whose label, translated where a text exists, serves as both
 * tooltip and accessible name.
 */
import { Icon } from 'bolm-ui/icon';
import { runSourceIcon, runSourceLabel } from './run-source';

export function RunSourceIcon({ source, size = 14 }: { source?: string | null; size?: number }) {
  const label = runSourceLabel(source);
  return (
    <span className={`src-ico src-${source || 'unknown'}`} title={label} role="img" aria-label={label}>
      <Icon name={runSourceIcon(source)} size={size} />
    </span>
  );
}
