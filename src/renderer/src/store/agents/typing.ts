import { getState, setState } from '../state';
import type { AppState } from '../types';

/** How long the typing indicator is shown. An agent that is still writing renews it earlier. */
const TYPING_MS = 9_000;

type Typing = AppState['typing'];

const typingThreadKey = (channelId: string, agentId: string) => `${channelId}|${agentId}`;

export function markTyping(channelId: string, agentId: string, threadRootId: string | null): void {
  const key = typingThreadKey(channelId, agentId);
  setState(({ typing, typingThread }) => ({
    typing: { ...typing, [channelId]: { ...typing[channelId], [agentId]: Date.now() + TYPING_MS } },
    // Avoids copying this record, which only grows, each time an agent repeats its typing event.
    typingThread:
      typingThread[key] === threadRootId ? typingThread : { ...typingThread, [key]: threadRootId },
  }));
}

/** Returns the same object if nothing is removed. */
function filterTyping(
  typing: Typing,
  keep: (channelId: string, agentId: string, until: number) => boolean,
): Typing {
  let changed = false;
  const channels = Object.entries(typing).map(([channelId, marks]) => {
    const kept = Object.entries(marks).filter(([agentId, until]) => keep(channelId, agentId, until));
    if (kept.length === Object.keys(marks).length) return [channelId, marks] as const;
    changed = true;
    return [channelId, Object.fromEntries(kept)] as const;
  });
  return changed ? Object.fromEntries(channels) : typing;
}

export const withoutTyping = (typing: Typing, agentId: string, channelIds?: string[]): Typing =>
  filterTyping(
    typing,
    (channel, agent) => agent !== agentId || (channelIds !== undefined && !channelIds.includes(channel)),
  );

function write(typing: Typing): void {
  if (typing !== getState().typing) setState({ typing });
}

/** Removes the agent's typing indicators in the given channels, or in all channels if none are given. */
export const clearTyping = (agentId: string, channelIds?: string[]): void =>
  write(withoutTyping(getState().typing, agentId, channelIds));

export function sweepTyping(): void {
  const now = Date.now();
  // If an indicator would last longer than `TYPING_MS`, the system clock was set back since.
  const lasts = (until: number) => until > now && until <= now + TYPING_MS;
  write(filterTyping(getState().typing, (_channel, _agent, until) => lasts(until)));
}
