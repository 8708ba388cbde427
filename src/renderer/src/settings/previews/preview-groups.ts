/*
 * Prepares previews for display: it sorts them into named groups per agent and turns durations and
 * times into localised text.
 */
import type { Agent } from '@/lib/records/agents';
import type { Preview } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { uiLocale } from '@/ui/dates';

interface PreviewGroup {
  agentId: string;
  name: string;
  previews: Preview[];
}

/**
 * Archived previews count as ended too, as does every status but `live`.
 */
export const hasEnded = ({ status }: Preview): boolean => status !== 'live';

const lastUse = ({ last_accessed_at }: Preview) => last_accessed_at ?? '';

/**
 * Ended (1) sorts after running (0), and use decides only between equals. A preview without an
 * access time gets '', which is less than any timestamp, so it comes last in its half.
 */
const byUse = (a: Preview, b: Preview) =>
  Number(hasEnded(a)) - Number(hasEnded(b)) ||
  (lastUse(a) < lastUse(b) ? 1 : lastUse(a) > lastUse(b) ? -1 : 0);

/** Groups previews by agent. Running previews come first, then the most recently used. */
export function groupPreviews(previews: Preview[], agents: ReadonlyMap<string, Agent>): PreviewGroup[] {
  const groups = new Map<string, Preview[]>();
  for (const preview of previews) {
    groups.set(preview.agent_id, [...(groups.get(preview.agent_id) ?? []), preview]);
  }
  // The arrays were built above, so sorting them in place leaves the caller's list unchanged.
  return [...groups]
    .map(([agentId, own]) => ({
      agentId,
      name: agents.get(agentId)?.name ?? own[0]?.agent_name ?? '',
      previews: own.sort(byUse),
    }))
    .sort((a, b) => a.name.localeCompare(b.name, uiLocale()));
}

export const amountText = (amount: number): string =>
  Number.isInteger(amount) ? String(amount) : amount.toLocaleString(undefined, { maximumFractionDigits: 2 });

export function minutesText(minutes: number): string {
  // 90 isn't a whole number of hours and stays "90 minutes", while 120 becomes 2 hours. The first
  // test keeps 0 in minutes, since 0 % 60 is 0 too.
  if (minutes < 60 || minutes % 60 !== 0) return translate('previews.minutes', { n: amountText(minutes) });
  return minutes === 60 ? translate('previews.hour') : translate('previews.hours', { n: minutes / 60 });
}

export const shareExpiryText = (time: string): string =>
  new Date(time).toLocaleString(undefined, {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });
