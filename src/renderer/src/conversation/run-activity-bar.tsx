/*
 * Shows the agents' work in one channel or thread. Live runs are grouped for this place and turned
 * into lines; if there are none, typing agents are presented as made-up runs in the `thinking`
 * phase, so that the same component can draw both. A shared clock ticks only while one of the two
 * sources has something to show.
 */
import { useMemo, useRef } from 'react';
import type { Channel } from '@/store/records';
import { openRunPanel } from '@/store/runs';
import { useStore } from '@/store/state';
import { dmAgentId } from '@/ui/people';
import { type ActivityPlace, type ActivityRun, activityLines, runGroups } from './activity-model';
import { activeCoordination } from './coordination';
import { useKnownAgents } from './known-agents';
import { useLiveRuns, useRunWords } from './live-runs';
import { ThinkingLines } from './thinking-lines';
import { useNow } from './use-now';
import { useCanStop, useStopAgent } from './use-stop-agent';

const MOST_TYPING = 4;

/** Agents that type while no run of theirs is known, each with the time it was first seen doing so. */
function useTypingRuns(place: ActivityPlace): ActivityRun[] {
  const { byId } = useKnownAgents();
  const { channelId, threadRootId } = place;
  const typing = useStore((state) => state.typing[channelId]);
  const places = useStore((state) => state.typingThread);
  // A ref, because the start times must outlast each recalculation without causing a render.
  const since = useRef(new Map<string, number>());
  return useMemo(() => {
    // An agent without an entry in `places` types in the channel itself, which matches a
    // `threadRootId` of null. One that types in a thread is left out of the channel's bar.
    const ids = Object.keys(typing ?? {}).filter(
      (id) => byId.has(id) && (places[`${channelId}|${id}`] ?? null) === threadRootId,
    );
    // Without this, an agent that stops and types again later would carry the start of its first
    // burst.
    for (const id of since.current.keys()) if (!ids.includes(id)) since.current.delete(id);
    return ids.slice(0, MOST_TYPING).map((agentId): ActivityRun => {
      // An agent first listed at 1000 keeps that start when the list is calculated again at 5000.
      const startedAt = since.current.get(agentId) ?? Date.now();
      since.current.set(agentId, startedAt);
      return { runId: `typing:${agentId}`, agentId, channelId, threadRootId, startedAt, phase: 'thinking' };
    });
  }, [typing, places, byId, channelId, threadRootId]);
}

export interface RunActivityBarProps {
  channel: Channel;
  threadRootId: string | null;
}

/** At the end of the messages: who is at work here, and on what. */
export function RunActivityBar({ channel, threadRootId }: RunActivityBarProps) {
  const runs = useLiveRuns();
  const words = useRunWords();
  const situations = useStore((state) => state.situations);
  const agentId = dmAgentId(channel);
  const place = useMemo(
    () => ({ channelId: channel.id, threadRootId, dmAgentId: agentId }),
    [channel.id, threadRootId, agentId],
  );
  const typing = useTypingRuns(place);
  const coordination = useMemo(() => activeCoordination(situations, channel.id), [situations, channel.id]);

  // Ticks while something goes on, and until a failed run has been seen.
  const current = runGroups(runs, place, coordination, Date.now(), words);
  // The groups above take `Date.now()` because this clock needs their result to know whether to
  // tick. Each tick renders again and so regroups the runs with a newer time.
  const now = useNow(current.length > 0 || typing.length > 0);
  const canStop = useCanStop(now);
  const stopAgent = useStopAgent();

  // A single known run here hides the typing lines of all agents, including those without a run.
  const lines =
    current.length > 0
      ? activityLines(current, coordination, words)
      : typing.map((run) => ({ run, sentence: '', tasks: 0 }));
  if (lines.length === 0) return <div className="think" aria-hidden />;
  return (
    <div data-tour={threadRootId ? undefined : 'activity'}>
      <ThinkingLines
        items={lines}
        now={now}
        onOpen={openRunPanel}
        stop={{ show: canStop, onStop: (run) => stopAgent(run.agentId) }}
      />
    </div>
  );
}
