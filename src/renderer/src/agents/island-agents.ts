import type { IslandAgent } from '@shared/bolm-bridge';
import { clockAhead } from '@shared/service-clock';
import type { RunTraces } from 'bolm-ui/runs/trace';
import type { Agent } from '@/lib/records/agents';
import type { Lang } from '@/lib/texts/translate';
import { activeTraces } from '@/runs/traces';
import { runActivityLine } from '@/ui/run-lines';

/** How long an agent stays in the list after its run has ended. */
const ISLAND_LINGER_MS = 6000;

type Busy = Pick<IslandAgent, 'mood' | 'line' | 'startedAt' | 'channelId' | 'threadRootId'>;

/** Lists each agent once: first those that are working, then those that wait for the person, then those just done. */
export function islandAgents(
  agents: readonly Agent[],
  traces: RunTraces,
  orgId: string | null,
  now: number,
  language: Lang,
): IslandAgent[] {
  const byId = new Map(agents.map((agent) => [agent.id, agent]));
  const nameOf = (id: string) => byId.get(id)?.name ?? '…';
  const list = new Map<string, IslandAgent>();
  const add = (id: string, busy: Busy) => {
    const agent = byId.get(id);
    if (!agent || list.has(id)) return;
    // The island shows the duration by this computer's clock, which may differ from the service's.
    const startedAt = busy.startedAt === null ? null : busy.startedAt + clockAhead();
    list.set(id, { id, name: agent.name, orgId, ...busy, startedAt });
  };
  for (const trace of activeTraces(traces)) {
    const { agentId, phase, startedAt, channelId, threadRootId } = trace;
    add(agentId, {
      mood: phase === 'thinking' || phase === 'starting' ? 'thinking' : 'working',
      line: runActivityLine(trace, traces, nameOf, language),
      startedAt,
      channelId,
      threadRootId,
    });
  }
  for (const { id, status } of agents) {
    // Leave out agents that wait for another agent: the person needn't do anything.
    if (status.state !== 'waiting' || status.waiting_for) continue;
    const line = status.current_activity ?? null;
    add(id, { mood: 'waiting', line, startedAt: null, channelId: null, threadRootId: null });
  }
  for (const { agentId, endedAt, ok, stopped, startedAt, channelId, threadRootId } of traces.values()) {
    if (endedAt === undefined || now - endedAt > ISLAND_LINGER_MS) continue;
    add(agentId, {
      mood: ok || stopped ? 'done' : 'error',
      line: null,
      startedAt,
      channelId,
      threadRootId,
    });
  }
  return [...list.values()];
}
