import type { Situation } from '@/lib/records/runs';
import { type TextKey, translate } from '@/lib/texts/translate';
import { queuedText } from '@/runs/queued-text';

/** One agent's state while several agents agree on who answers a message. */
export interface SituationAgent {
  agent_id: string;
  state?: string;
  queued?: string | null;
  /** An agent's id, or `*` for all the others. */
  waiting_for?: string | null;
  skipped?: unknown;
  claim?: unknown;
  replied?: unknown;
}

const isEntry = (value: unknown): value is SituationAgent =>
  typeof value === 'object' && value !== null && typeof (value as SituationAgent).agent_id === 'string';

const agentsOf = ({ agents }: Situation): SituationAgent[] =>
  Array.isArray(agents) ? agents.filter(isEntry) : [];

const rankOf = (entry: SituationAgent): number => {
  if (entry.claim) return 0;
  if (entry.state === 'waiting' || entry.queued) return 1;
  return entry.skipped ? 3 : 2;
};

/** Returns the agents that aren't done yet in the channel's latest agreement, the most important first. */
export function activeCoordination(
  situations: Readonly<Record<string, Situation>>,
  channelId: string,
): SituationAgent[] {
  let latest: Situation | null = null;
  for (const situation of Object.values(situations)) {
    const agents = situation.channel_id === channelId ? agentsOf(situation) : [];
    if (agents.length < 2 || agents.every((agent) => agent.state === 'done')) continue;
    if (!latest || situation.updated_at > latest.updated_at) latest = situation;
  }
  if (!latest) return [];
  return agentsOf(latest)
    .filter((agent) => agent.state !== 'done')
    .sort((a, b) => rankOf(a) - rankOf(b));
}

export const isHeldUp = (entry: SituationAgent): boolean =>
  Boolean(entry.claim || entry.queued) || entry.state === 'waiting';

/** Describes in one short sentence what the agent does about the message. */
export function coordLine(entry: SituationAgent, nameOf: (id: string) => string, withName = true): string {
  const name = withName ? nameOf(entry.agent_id) : '';
  if (entry.queued) return queuedText(entry.queued, name);
  const say = (key: TextKey, other?: string) => translate(key, { name, other }).trim();
  if (entry.state === 'waiting' && entry.waiting_for) {
    return entry.waiting_for === '*'
      ? say('coord.waitsAll')
      : say('coord.waitsFor', nameOf(entry.waiting_for));
  }
  if (entry.skipped) return say('coord.skipped');
  if (entry.claim) return say('coord.claims');
  return say(entry.replied ? 'coord.answers' : 'coord.reads');
}
