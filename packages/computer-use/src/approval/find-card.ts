import { serviceNow } from '@shared/service-clock';

type Ask = (path: string, method: 'GET' | 'POST') => Promise<unknown>;

export interface Asker {
  agentId: string;
  runId: string | null;
  /** When the card was requested from the service. */
  at: number;
}

/** How far the clocks of the service and this computer may differ. */
const CLOCKS_MS = 60_000;
const LATEST = 20;

/** Returns the API path of the messages to search: the run's channel or thread, or the agent's direct messages. */
async function placeOf(ask: Ask, { agentId, runId }: Asker): Promise<string | null> {
  const answer = runId && (await ask(`/bolm/runs?ids=${encodeURIComponent(runId)}`, 'GET'));
  const [run] =
    (answer as { runs?: { channel_id?: unknown; thread_root_id?: unknown }[] } | null)?.runs ?? [];
  const channel =
    run?.channel_id ??
    ((await ask(`/bolm/dm/${encodeURIComponent(agentId)}`, 'POST')) as { id?: unknown } | null)?.id;
  if (typeof channel !== 'string') return null;
  const thread = typeof run?.thread_root_id === 'string' ? run.thread_root_id : null;
  const within = thread ? `&thread_root_id=${encodeURIComponent(thread)}` : '';
  return `/bolm/channels/${encodeURIComponent(channel)}/messages?limit=${LATEST}${within}`;
}

/** Returns a function that loads the agent's messages since the question. It returns null if that isn't possible. */
export function conversationSince(ask: Ask, asker: Asker): () => Promise<unknown[] | null> {
  let place: string | null = null;
  return async () => {
    place ??= await placeOf(ask, asker);
    const messages = place && (await ask(place, 'GET'));
    if (!Array.isArray(messages)) return null;
    // Leave out earlier messages: an older card for the same action may already have been approved.
    return messages.filter((message) => {
      const time = Date.parse(message?.created_at);
      return time > asker.at - CLOCKS_MS && time < serviceNow() + CLOCKS_MS;
    });
  };
}
