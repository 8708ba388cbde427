/*
 * Gathers everything that the call window shows into one object. The hook passes the run traces to
 * the engine, subscribes to the engine's state and adds agents and typing from the store. From
 * these it first settles which agent is in focus, because the names, the activity line and the
 * text about an unreachable agent depend on that. If a simulation is running, its values are laid
 * over the real ones before the error, the notice and the transcript lines are derived.
 */
import { moodOfPhase } from 'bolm-ui/runs/sentences';
import { useEffect, useSyncExternalStore } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { useRunTraces } from '@/runs/run-trace-provider';
import { latestTracePerAgent } from '@/runs/traces';
import { useAgentActivityLine } from '@/runs/use-agent-activity-line';
import { findMessage } from '@/store/conversations/message-lists';
import { getBridge, getState, useStore } from '@/store/state';
import { findAgent } from '@/ui/people';
import { isMacPlatform } from '@/ui/platform';
import type { CallTarget } from '../call-target';
import { focusAgent } from './call-agents';
import { callControls } from './call-controls';
import { type CallEngine, faultText } from './call-engine';
import { simulated, useCallSim } from './call-sim';
import type { CallView, SwitchItem } from './call-view';
import { callTitle } from './speech-text';
import { callTranscriptLines } from './transcript-lines';

/** Returns the title that a call shows, the title of its window, and its label for screen readers. */
function callNames(target: CallTarget, channel: Channel, focusName: string, group: boolean) {
  const name = channel.name;
  if (target.kind === 'meeting') {
    const label = translate('voiceChat.meetingHint', { name });
    return { title: name, windowTitle: label, label };
  }
  // A direct call that has become a group takes the thread's label too, although its title below
  // still names the agent in focus.
  const label = translate(group || target.kind === 'thread' ? 'voiceChat.threadHint' : 'voiceChat.openHint', {
    name: focusName,
  });
  if (target.kind === 'dm') {
    return { title: focusName, windowTitle: translate('voiceChat.windowDm', { name: focusName }), label };
  }
  const root = findMessage(target.channelId, target.rootId);
  // The generic title stands in when the root message isn't found or its content gives no title.
  const title = callTitle(root?.content ?? '') || translate('thread.title');
  return { title, windowTitle: translate('voiceChat.windowThread', { title }), label };
}

/**
 * Being inactive or suspended takes precedence over an error state. Null means that there is
 * nothing to report, also when there is no agent.
 */
function unreachableText(agent: Agent | null): string | null {
  if (!agent) return null;
  const { name, is_active: active, suspended_reason: suspended, status } = agent;
  if (!active || suspended) return translate('callD1.unreachable', { name });
  return status.state === 'error' ? translate('callD1.unreachableError', { name }) : null;
}

/**
 * Inactive and suspended agents are left out, but one in an error state stays and says so in its
 * subtitle: after its job and a dot, or alone if it has no job. In a thread no item is current.
 */
function switchItems(agents: readonly Agent[], target: CallTarget): SwitchItem[] {
  if (target.kind === 'meeting') return [];
  const items = agents
    .filter((agent) => agent.is_active && !agent.suspended_reason)
    .map(({ id, name, job, status }) => ({
      id,
      name,
      subtitle: [job, status.state === 'error' && translate('callD1.errorSub')].filter(Boolean).join(' · '),
      current: target.kind === 'dm' && target.agentId === id,
    }));
  // Moves the current agent to the front and keeps the order of the others: a, b, c becomes b, a,
  // c in a call with b.
  return [...items.filter(({ current }) => current), ...items.filter(({ current }) => !current)];
}

/** Returns all that the call's window shows. */
export function useCallModel(engine: CallEngine, channel: Channel): CallView & { windowTitle: string } {
  const { target } = engine;
  const traces = useRunTraces();
  // Runs again whenever the traces change. What `follow` returns becomes the effect's clean-up.
  useEffect(() => engine.follow(traces), [engine, traces]);
  const sim = useCallSim();
  // Both functions are passed on their own, so they must work without `this`. `view` has to return
  // the same object while nothing has changed, or React would render without end.
  const call = useSyncExternalStore(engine.subscribe, engine.view);
  const agents = useStore((state) => state.agents);
  const typing = useStore((state) => state.typing[channel.id]);
  // Renders again when the thread changes, because agents that write there take part in the call.
  useStore((state) => (target.kind === 'thread' ? state.threads[target.rootId] : null));

  // When nobody speaks, the first agent at work takes the focus, and then the one who spoke last,
  // so the window keeps showing somebody between two sentences.
  const speakerId = call.speakerId ?? engine.working()[0] ?? engine.lastSpeaker();
  // Reads the store without subscribing to it, so a new focus depends on the subscriptions above
  // to cause a render.
  const focus = focusAgent(getState(), target, speakerId);
  const focusName = focus?.name ?? channel.name;
  const step = useAgentActivityLine(focus);
  const group = engine.isGroup();
  const latest = latestTracePerAgent(traces);
  // The latest run decides even if the agent is also typing. Typing counts only without a run, and
  // the agent's own status only without either.
  const moodOf = ({ id, status }: Agent) => {
    const run = latest.get(id);
    return run ? moodOfPhase(run.phase) : typing?.[id] ? 'talking' : status.state;
  };
  // Outside a group, the list holds the agent in focus or nobody, and only then is there a text
  // about an unreachable agent.
  const real = {
    ...call,
    speakerId,
    group,
    step,
    agents: group ? engine.agents() : focus ? [focus] : [],
    unreachable: group ? null : unreachableText(focus),
    onLevel: engine.onLevel,
  };
  // Fields that the simulation doesn't set keep their real values. The names and `startedAt` are
  // taken from the real call in any case.
  const shown = sim ? { ...real, ...simulated(sim, focus, agents) } : real;
  const isError = shown.phase === 'error';
  const fault = shown.fault ?? 'connect';
  const nameOf = (id: string | null | undefined) => findAgent(agents, id)?.name ?? focusName;
  const controls = callControls(engine);
  return {
    os: isMacPlatform() ? 'mac' : 'win',
    ...callNames(target, channel, focusName, shown.group),
    channel: target.kind === 'meeting',
    startedAt: call.startedAt,
    phase: shown.phase,
    muted: shown.muted,
    weak: shown.weak && !isError,
    error: isError ? { text: shown.notice || faultText(fault), fault } : null,
    notice: isError ? '' : shown.notice,
    unreachable: shown.unreachable,
    agents: shown.agents.map((agent) => ({ id: agent.id, name: agent.name, mood: moodOf(agent) })),
    group: shown.group,
    speakerId: shown.speakerId,
    onLevel: shown.onLevel,
    ...callTranscriptLines({
      ...shown,
      you: translate('callD1.you'),
      nameOf,
      thinkingLine: translate('callD1.thinkingLine'),
      mutedLine: shown.group
        ? translate('callD1.mutedHintGroup')
        : translate('callD1.mutedHint', { name: focusName }),
    }),
    switchItems: switchItems(agents, target),
    ...controls,
    // On Linux, there is no page of the system settings to open.
    onOpenSettings:
      getBridge() && document.documentElement.dataset.platform !== 'linux'
        ? controls.onOpenSettings
        : undefined,
  };
}
