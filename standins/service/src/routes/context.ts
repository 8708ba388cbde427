/*
 * Estimates how full agents' contexts are, and lets people reset or compact them. Nothing is
 * really counted: `usage` derives a number from the length of the messages since the last cut. The
 * routes made by `forget` store such a cut in `service.memory`, under a key of channel, thread and
 * agent, and `usage` reads it with the same key.
 */
import { z } from 'zod';
import type { Call } from '../http/call';
import { get, post, type Route } from '../http/route';

/**
 * The upper limit for the tokens estimated from messages, also reported to clients as the window's
 * size.
 */
const WINDOW = 200_000;
/**
 * What a compaction leaves behind. It counts towards later estimates until the next cut.
 */
const AFTER_COMPACTION = 9_400;

const part = z.object({ thread_root_id: z.string().nullish(), agent_id: z.string().nullish() });

/** Estimates how much of a place an agent has in its context: everything since its last reset or compaction. */
function usage(call: Call, agentId: string, root: string | null, share: number) {
  const channel = call.world.channel(call.param('channel'), call.user.id);
  const cut = call.service.memory.get([channel.id, root, agentId].join());
  // In a thread, its root message counts too. Without a root, the whole channel counts, including
  // its threads.
  const said = (call.world.messages.get(channel.id) ?? []).filter(
    (one) => one.author.type !== 'system' && (!root || one.thread_root_id === root || one.id === root),
  );
  const fresh = said.filter((one) => !cut || one.created_at > cut.at);
  const written = fresh.reduce((sum, one) => sum + one.content.length, 0);
  // 1,200 characters with a `share` of 1 give 400 tokens in a thread and 3,000 in a channel. After
  // a compaction, 9,400 are added, so the thread would show 9,800.
  const tokens = Math.min(WINDOW, Math.round((written * share) / (root ? 3 : 0.4))) + (cut?.kept ?? 0);
  // An estimate of 0 is reported as null. `reset_at` is set only if the last cut was a reset,
  // which keeps 0 tokens.
  return {
    agent_id: agentId,
    context_tokens: tokens || null,
    context_window: WINDOW,
    compress_at: 160_000,
    last_run_at: said.findLast((one) => one.author.id === agentId)?.created_at ?? null,
    reset_at: cut?.kept === 0 ? cut.at : null,
  };
}

const agentsOf = (call: Call) =>
  call.world
    .channel(call.param('channel'), call.user.id)
    .members.flatMap(({ type, id }) => (type === 'agent' ? [id] : []));

const forget = (action: 'reset' | 'compact') =>
  post(`/bolm/channels/:channel/${action}`, (call) => {
    const channel = call.world.channel(call.param('channel'), call.user.id);
    const { thread_root_id: root = null, agent_id } = call.body(part);
    const ids = agentsOf(call).filter((id) => !agent_id || id === agent_id);
    // Measured before the cut, because the note about a compaction reports the earlier size.
    const before = ids.map((id) => usage(call, id, root, 1).context_tokens ?? 0);
    const reset = action === 'reset';
    // A reset calls this immediately, a compaction after a moment.
    const done = () => {
      call.service.talk.note(
        channel,
        root,
        reset
          ? { kind: 'context_reset', agent_ids: ids }
          : {
              kind: 'context_compacted',
              agent_ids: ids,
              pre_tokens: Math.max(...before),
              post_tokens: AFTER_COMPACTION,
            },
      );
      const cut = { at: call.world.now(), kept: reset ? 0 : AFTER_COMPACTION };
      for (const id of ids) call.service.memory.set([channel.id, root, id].join(), cut);
      const place = { channel_id: channel.id, thread_root_id: root };
      call.service.live.toChannel(channel, reset ? 'context.reset' : 'context.updated', place);
    };
    // The response doesn't wait for a compaction, which takes 2.5 seconds at a `pace` of 1.
    // `unref` lets the process exit even if the timer is still pending.
    if (reset) done();
    else setTimeout(done, 2500 * call.service.pace).unref();
    return { ok: true, agent_ids: ids };
  });

/** Routes for the size of agents' contexts, and for resetting and compacting them. */
export const contextRoutes: Route[] = [
  get('/bolm/channels/:channel/context', (call) => {
    const { thread_root_id: root = null } = call.query(z.object({ thread_root_id: z.string().optional() }));
    // Gives each further agent a larger share, 1, then 1.6, then 2.2, so that their numbers
    // differ.
    return { agents: agentsOf(call).map((id, i) => usage(call, id, root, 1 + i * 0.6)) };
  }),
  forget('reset'),
  forget('compact'),
];
