import { serviceNow } from '@shared/service-clock';
import { composerHint, usesCloudScreen } from 'bolm-ui/runs/sentences';
import { isOpenTrace, type RunTrace } from 'bolm-ui/runs/trace';
import { runtimeName } from 'bolm-ui/runtime-names';
import { useEffect, useMemo, useRef } from 'react';
import { OpenScreenButton } from '@/agents/open-screen-button';
import type { Channel } from '@/lib/records/messages';
import { currentLang } from '@/lib/texts/translate';
import { useServiceTime } from '@/runs/clock';
import { useRunTraces } from '@/runs/run-trace-provider';
import { openRunPanel } from '@/store/agents/runs';
import { useStore } from '@/store/state';
import { useKnownAgents } from '@/ui/known-agents';
import { dmAgentId } from '@/ui/people';
import { useStopAgent } from '@/ui/stop-agent';
import { type ActivityPlace, type ActivityView, activityLines, runGroups } from './activity-model';
import { activeCoordination } from './coordination';
import { ThinkingLines } from './thinking-lines';
import { useCanStop } from './use-stop-agent';

const MOST_TYPING = 4;

/** Returns a stand-in run for each typing agent, for the time before its real run is known. */
function useTypingRuns(place: ActivityPlace): RunTrace[] {
  const { byId } = useKnownAgents();
  // The memo below depends on these fields and not on the place, because the caller builds a new
  // place object on each render.
  const { channelId, threadRootId } = place;
  const typing = useStore((state) => state.typing[channelId]);
  const places = useStore((state) => state.typingThread);
  // Remembers when each agent was first seen typing, so that a rebuilt list doesn't set its
  // elapsed time back to zero.
  const since = useRef(new Map<string, number>());
  return useMemo(() => {
    // A missing entry counts as null, which is the channel itself and not a thread. Ids that
    // aren't among the known agents are left out.
    const ids = Object.keys(typing ?? {}).filter(
      (id) => byId.has(id) && (places[`${channelId}|${id}`] ?? null) === threadRootId,
    );
    // Forgets the agents that stopped typing, so their next line counts from zero again.
    for (const id of since.current.keys()) if (!ids.includes(id)) since.current.delete(id);
    return ids.slice(0, MOST_TYPING).map((agentId): RunTrace => {
      const startedAt = since.current.get(agentId) ?? serviceNow();
      since.current.set(agentId, startedAt);
      const nothing = { items: [], info: null, trigger: null, ok: true, stopped: false };
      return {
        ...nothing,
        runId: `typing:${agentId}`,
        agentId,
        channelId,
        threadRootId,
        startedAt,
        phase: 'thinking',
      };
    });
  }, [typing, places, byId, channelId, threadRootId]);
}

type OnHint = (hint: string | null) => void;

/** Passes the composer's placeholder to the parent while this component is mounted. */
function PlaceholderHint({ text, onHint }: { text: string; onHint: OnHint }) {
  // The cleanup also runs before a changed text is passed on, so the parent gets null and then the
  // new text. The parent should keep onHint the same between renders, or this repeats each time.
  useEffect(() => {
    onHint(text);
    return () => onHint(null);
  }, [text, onHint]);
  return null;
}

interface RunActivityBarProps {
  channel: Channel;
  threadRootId: string | null;
  /** Receives the composer's placeholder while an agent works, and null after that. */
  onHint?: OnHint;
}

/** Shows at the end of the messages which agents are working here, and on what. */
export function RunActivityBar({ channel, threadRootId, onHint }: RunActivityBarProps) {
  const runs = useRunTraces();
  const { byId } = useKnownAgents();
  const agents = useStore((state) => state.agents);
  const situations = useStore((state) => state.situations);
  const agentId = dmAgentId(channel);
  const place = { channelId: channel.id, threadRootId, dmAgentId: agentId };
  const typing = useTypingRuns(place);
  const coordination = useMemo(() => activeCoordination(situations, channel.id), [situations, channel.id]);

  // The clock ticks while any line is shown, because the line of a failed run disappears after a while.
  const groups = runGroups({ runs, coordination }, place, serviceNow());
  // Typing agents need the ticking clock too, since their lines show a verb and a time that
  // change.
  const now = useServiceTime(groups.length > 0 || typing.length > 0);
  const canStop = useCanStop(now);
  const stopAgent = useStopAgent();

  const language = currentLang();
  const view: ActivityView = {
    runs,
    coordination,
    nameOf: (id) => byId.get(id)?.name ?? '…',
    queuedOf: (id) => agents.find((agent) => agent.id === id)?.status.queued,
    language,
  };
  const lines =
    groups.length > 0 ? activityLines(groups, view) : typing.map((run) => ({ run, sentence: '', tasks: 0 }));
  // All hooks must stay above this return, since React needs the same hooks on each render.
  if (lines.length === 0) return <div className="think" aria-hidden />;
  const lead = groups[0]?.lead;
  // A failed run can still lead a group while it lingers, but it is no longer open, so the
  // placeholder is taken back at once.
  const leader = lead && isOpenTrace(lead) ? byId.get(lead.agentId) : undefined;
  // Looks only in the first group and takes its first live run that uses a cloud screen and
  // belongs to a known agent.
  const watched = groups[0]?.live.find((run) => byId.has(run.agentId) && usesCloudScreen(run));
  return (
    <div data-tour={threadRootId ? undefined : 'activity'}>
      <ThinkingLines
        items={lines}
        now={now}
        onOpen={openRunPanel}
        screen={watched && { runId: watched.runId, node: <OpenScreenButton run={watched} /> }}
        stop={{ show: canStop, onStop: (run) => stopAgent(run.agentId) }}
        after={
          leader &&
          onHint && (
            <PlaceholderHint
              text={composerHint(leader.name, runtimeName(leader.runtime), language)}
              onHint={onHint}
            />
          )
        }
      />
    </div>
  );
}
