import { isOpenTrace, type RunTrace } from 'bolm-ui/runs/trace';
import { useCallback, useMemo } from 'react';
import type { Channel } from '@/lib/records/messages';
import { stopButtonState, stopRequestedAt, useStopRequests } from '@/lib/stop-requests';
import { useServiceTime } from '@/runs/clock';
import { useRunTraces } from '@/runs/run-trace-provider';
import { useKnownAgents } from '@/ui/known-agents';
import { dmAgentId } from '@/ui/people';
import { stopAgent } from '@/ui/stop-agent';
import { isRunInPlace } from './activity-model';

/** Returns a function that tells whether the person may stop a run and hasn't requested it yet. */
export function useCanStop(now: number): (run: RunTrace) => boolean {
  const { byId } = useKnownAgents();
  const requests = useStopRequests();
  return useCallback(
    (run) =>
      stopButtonState({
        own: byId.has(run.agentId),
        live: isOpenTrace(run),
        startedAt: run.startedAt,
        stoppedAt: stopRequestedAt(requests, run.agentId, now),
      }) === 'stop',
    [byId, requests, now],
  );
}

/** Returns the working agents in this place that the person may stop, and a function that stops them all. */
export function useStoppableRuns(channel: Channel | undefined, threadRootId: string | null) {
  const runs = useRunTraces();
  const open = useMemo(() => {
    if (!channel) return [];
    const place = { channelId: channel.id, threadRootId, dmAgentId: dmAgentId(channel) };
    return [...runs.values()].filter((run) => isOpenTrace(run) && isRunInPlace(run, place));
  }, [runs, channel, threadRootId]);
  const requests = useStopRequests();
  // The clock only needs to tick while a stop request can expire.
  const canStop = useCanStop(useServiceTime(open.some((run) => requests.has(run.agentId))));
  const ids = [...new Set(open.filter(canStop).map((run) => run.agentId))].join(' ');
  return useMemo(() => {
    const agents = ids ? ids.split(' ') : [];
    return { ids: agents, stop: () => agents.forEach((id) => void stopAgent(id)) };
  }, [ids]);
}
