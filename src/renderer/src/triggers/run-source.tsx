import { Icon, type IconName } from 'bolm-ui/icon';
import { hasText, translate } from '@/lib/texts/translate';
import './texts';

const TRIGGER_SOURCE_ICONS = new Map<string, IconName>([
  ['module_event', 'webhook'],
  ['polling', 'bolt'],
  ['schedule', 'clock'],
  ['message', 'thread'],
  ['delegation', 'handoff'],
  ['manual', 'play'],
  ['mail', 'mail'],
]);

export const runSourceIcon = (source?: string | null): IconName =>
  TRIGGER_SOURCE_ICONS.get(source ?? '') ?? 'bolt';

/** Returns the label for what started a run. A source without a label is returned unchanged. */
export function runSourceLabel(source?: string | null): string {
  if (!source) return '';
  const key = `run.source.${source}`;
  return hasText(key) ? translate(key) : source;
}

interface RunSourceIconProps {
  source?: string | null;
  size?: number;
}

/** Shows what started a run as an icon. */
export function RunSourceIcon({ source, size = 14 }: RunSourceIconProps) {
  const label = runSourceLabel(source);
  return (
    <span className={`src-ico src-${source || 'unknown'}`} role="img" title={label} aria-label={label}>
      <Icon name={runSourceIcon(source)} size={size} />
    </span>
  );
}
