import type { TalkAgent } from '@shared/bolm-bridge';
import { z } from 'zod';

const most = (length: number) =>
  z
    .string()
    .transform((value) => value.slice(0, length))
    .nullable()
    .catch(null);

const agent: z.ZodType<TalkAgent> = z.object({
  id: z
    .string()
    .min(1)
    .transform((id) => id.slice(0, 64)),
  name: most(80).transform((name) => name ?? ''),
  icon: most(120),
  avatar_color: most(20),
  job: most(120),
  guide: z.boolean().catch(false),
  setup_done: z.boolean().catch(false),
  active: z
    .unknown()
    .optional()
    .transform((active) => active !== false),
  voice: most(120).transform((voice) => voice || null),
});

/** Reads the list of agents that the main page sends, and drops invalid ones. */
export const readAgents = (list: readonly unknown[]): TalkAgent[] =>
  list.slice(0, 500).flatMap((entry) => agent.safeParse(entry).data ?? []);

/** Returns the agents that can be spoken to. The guide comes first, and is left out once the setup is done. */
export function talkAgents(list: readonly TalkAgent[]): TalkAgent[] {
  const guide = list.find((each) => each.guide && !each.setup_done);
  const others = list.filter((each) => !each.guide && each.active);
  return guide ? [guide, ...others] : others;
}

/** Returns the agent that the person has chosen, or null if it can't be spoken to any more. */
export const fixedTarget = (target: string, list: readonly TalkAgent[]): TalkAgent | null =>
  talkAgents(list).find(({ id }) => id === target) ?? null;

/** Returns the only agent or else the guide, for when the service can't choose the recipient. */
export function fallbackTarget(list: readonly TalkAgent[]): TalkAgent | null {
  const able = talkAgents(list);
  return able.length === 1 ? (able[0] ?? null) : (able.find(({ guide }) => guide) ?? null);
}
