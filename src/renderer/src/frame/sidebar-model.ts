/*
 * Turns the raw channel and agent lists into what the sidebar shows. Both functions only read
 * their input and keep no state.
 */
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { dmAgentId, isAgentPairDm } from '@/ui/people';

interface ChannelGroups {
  rooms: Channel[];
  /** The person's direct messages, by agent id. */
  dms: ReadonlyMap<string, Channel>;
  /** Conversations between two agents. */
  talks: Channel[];
}

export function groupChannels(channels: readonly Channel[]): ChannelGroups {
  // If two channels belong to the same agent, the later one in the list wins.
  const dms = new Map<string, Channel>();
  for (const channel of channels) {
    const agentId = dmAgentId(channel);
    if (agentId) dms.set(agentId, channel);
  }
  // A channel that fits none of the three groups appears nowhere in the result.
  return {
    rooms: channels.filter((channel) => channel.kind === 'channel'),
    dms,
    talks: channels.filter(isAgentPairDm),
  };
}

interface AgentsSummary {
  state: 'working' | 'waiting' | 'error' | 'idle';
  text: string;
}

/** Describes in one line how many agents are working, waiting or have failed. */
export function summarizeAgents(agents: readonly Agent[]): AgentsSummary {
  const count = (state: string) => agents.filter((agent) => agent.status.state === state).length;
  const [working, waiting, errors] = [count('working'), count('waiting'), count('error')];
  // A count of zero gives false, which the filter removes. States working, error, error give the
  // counts 1, 0 and 2, hence two parts joined by a dot.
  const parts = [
    working > 0 && translate('watch.working', { n: working }),
    waiting > 0 && translate('watch.waiting', { n: waiting }),
    errors > 0 && translate('watch.errors', { n: errors }),
  ].filter(Boolean);
  // The order decides when states are mixed: working hides waiting, and waiting hides error. One
  // working and two failed agents thus give the state "working", though the text still names the
  // errors.
  return {
    state: working ? 'working' : waiting ? 'waiting' : errors ? 'error' : 'idle',
    text: parts.join(' · ') || translate('watch.quiet'),
  };
}
