/*
 * Plays an agent's run from a person's message to the posted reply. `hear` picks the agents and
 * starts the first; `run` prepares the reply, lets `work` send the visible steps, then writes the
 * message and hands over to the next agent. Each run has an AbortController, and its signal is
 * passed to every wait, so `stop` takes effect in the middle of a step. Clients follow along
 * through live events, while the run's record collects the same steps.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { AgentState } from '@/lib/records/agents';
import type { Live } from '../live';
import type { Conversations } from '../world/conversations';
import type { AgentRow, ChannelRow, Message, RunRow } from '../world/types';
import type { World } from '../world/world';
import { answer, type Line } from './answers';
import type { Approvals } from './approvals';
import { propose } from './proposals';
import { mailDraft, numbersFile } from './props';
import { addStep, runInfo, startRun } from './run';

/**
 * The first run of a chain has no `id` and starts at hop 0. Later runs inherit the id and count
 * up.
 */
interface Chain {
  id?: string;
  hop: number;
  /** The agents that will continue the work, in this order. */
  next: AgentRow[];
}

/**
 * Runs with hops 0 to 3 may start a successor, so a chain has at most five runs.
 */
const LIMIT_OF_HOPS = 4;
/**
 * One hour in milliseconds. It isn't multiplied by `pace`, so a tireless agent keeps going even
 * when the other waits are very short.
 */
const LONG_MS = 3_600_000;

/** The tool call that is shown for agents with their own screen. */
const ON_SCREEN = {
  de: { name: 'browser.open', title: 'Seite im Browser ansehen', result: 'Seite geladen' },
  en: { name: 'browser.open', title: 'Look at the page in the browser', result: 'Page loaded' },
};

/** Simulates agents at work: they type, report their steps, write a message, and stop on request. */
export class AgentWorker {
  /** The ids of agents that keep working until they are stopped. */
  readonly tireless = new Set<string>();
  /**
   * One agent can have several runs at once, for instance in two channels, hence a set of
   * controllers per agent id.
   */
  private readonly running = new Map<string, Set<AbortController>>();
  /**
   * Shared by all agents and raised by each run, including retries and hand-overs.
   */
  private turn = 0;

  constructor(
    private readonly world: World,
    private readonly live: Live,
    private readonly talk: Conversations,
    private readonly approvals: Approvals,
    /** Multiplies all waits: 1 is realistic, tests use less. */
    private readonly pace: number,
  ) {}

  /** Starts the agents that should answer a person's message, one after another. */
  hear(message: Message, channel: ChannelRow) {
    // Ids that belong to no known agent are dropped here without a note.
    const mentioned = (message.mentions ?? []).flatMap((id) => this.world.agents.get(id) ?? []);
    const isMember = (id: string) => channel.members.some((one) => one.type === 'agent' && one.id === id);
    const strangers = mentioned.filter((agent) => !isMember(agent.id));
    if (strangers.length) {
      this.talk.note(channel, message.thread_root_id, {
        kind: 'not_member',
        agent_ids: strangers.map((one) => one.id),
        message_id: message.id,
      });
    }
    const called = mentioned.filter((agent) => isMember(agent.id) && agent.is_active);
    // Another agent steps in only if nobody was mentioned. If someone was but can't answer, the
    // list stays empty and no run starts.
    const [first, ...next] =
      called.length || message.mentions?.length ? called : this.bestFor(message, channel);
    if (first) void this.run(first, channel, message, { hop: 0, next });
  }

  /**
   * Prefers the agent that replied last in the thread, provided it is still an active member, and
   * otherwise takes the first active member. Returns an empty list if the channel has none.
   */
  private bestFor(message: Message, channel: ChannelRow): AgentRow[] {
    const members = channel.members
      .flatMap((one) => this.world.agents.get(one.id) ?? [])
      .filter((a) => a.is_active);
    const lastInThread = message.thread_root_id
      ? this.world.messageById.get(message.thread_root_id)?.reply_agents?.at(-1)
      : undefined;
    const best = members.find((agent) => agent.id === lastInThread) ?? members[0];
    return best ? [best] : [];
  }

  /**
   * Ends all of the agent's current runs. Each one cleans up after itself in the `finally` of
   * `run`, and because it never reaches the hand-over, the rest of its chain doesn't start either.
   */
  stop(agentId: string) {
    for (const controller of this.running.get(agentId) ?? []) controller.abort();
  }

  close() {
    for (const agentId of this.running.keys()) this.stop(agentId);
  }

  status(agent: AgentRow, state: AgentState, activity: string | null = null, runId: string | null = null) {
    agent.status = {
      state,
      current_activity: activity,
      current_run_id: runId,
      updated_at: this.world.now(),
    };
    // The run id stays in the agent's row and is left out of the event.
    const { current_run_id, ...status } = agent.status;
    this.live.toHome(agent, 'agent.status', { agent_id: agent.id, ...status });
  }

  async run(agent: AgentRow, channel: ChannelRow, prompt: Message, chain: Chain): Promise<RunRow> {
    const controller = new AbortController();
    const mine = this.running.get(agent.id) ?? new Set();
    this.running.set(agent.id, mine.add(controller));
    const root = prompt.thread_root_id ?? null;
    const run = startRun(this.world, {
      agentId: agent.id,
      channelId: channel.id,
      threadRootId: root,
      promptId: prompt.id,
      chainId: chain.id,
      hop: chain.hop,
    });
    this.turn += 1;
    // After a hand-over, the prompt is the previous agent's reply. Passing no question keeps its
    // words from choosing an act or a language.
    const line =
      agent.kind === 'guide'
        ? propose(prompt.content, agent.lang)
        : answer(chain.hop > 0 ? '' : prompt.content, agent.lang, this.turn);
    try {
      // Has to come before dictating and writing, because a refused approval replaces `line.text`
      // in there.
      await this.work(run, agent, channel, line, controller.signal);
      if (prompt.meta?.via === 'voice') await this.dictate(run, channel, line, controller.signal);
      if (line.act === 'fail') this.finish(run, channel, 'failed', 'connection lost');
      else {
        // Writing first sets `posted` and `message_id`, so the event sent by `finish` already
        // refers to the reply.
        const reply = this.write(run, agent, channel, line, chain.next[0]);
        this.finish(run, channel, 'completed');
        // With B and C waiting at hop 0, B runs at hop 1 with C left in `next`. The reply serves
        // as B's prompt and keeps the work in the same thread.
        if (chain.next[0] && chain.hop < LIMIT_OF_HOPS) {
          const [first, ...next] = chain.next;
          void this.run(first!, channel, reply, { id: run.chain_id ?? run.run_id, hop: chain.hop + 1, next });
        }
      }
    } catch (failure) {
      // An abort makes the pending wait reject, which is the normal way to stop. Other failures
      // are passed on once `finally` has run.
      if (!controller.signal.aborted) throw failure;
      this.finish(run, channel, 'stopped');
    } finally {
      mine.delete(controller);
      this.live.toChannel(channel, 'agent.typing.stop', { agent_id: agent.id, channel_id: channel.id });
      // If a second run of this agent is still going, its status must stay as it is. Only the last
      // one to end sets it to idle or sleeping.
      if (mine.size === 0) this.status(agent, agent.is_active ? 'idle' : 'sleeping');
    }
    return run;
  }

  private async work(run: RunRow, agent: AgentRow, channel: ChannelRow, line: Line, signal: AbortSignal) {
    const wait = (ms: number) => sleep(ms * this.pace, undefined, { signal });
    const step = (content: { kind: string; [field: string]: unknown }) =>
      this.live.toChannel(channel, 'agent.step', addStep(run, this.world.now(), content));
    const typing = () =>
      this.live.toChannel(channel, 'agent.typing', {
        agent_id: agent.id,
        channel_id: channel.id,
        thread_root_id: run.thread_root_id,
      });

    const tool = agent.desktop_access ? ON_SCREEN[agent.lang] : line.tool;
    await wait(250);
    this.status(agent, 'working', tool.title, run.run_id);
    this.live.toChannel(channel, 'agent.run', runInfo(run));
    typing();
    await wait(700);
    step({ kind: 'thought', text: line.thought });
    await wait(900);
    step({ kind: 'tool_start', tool: tool.name, title: tool.title });
    if (this.tireless.has(agent.id)) await sleep(LONG_MS, undefined, { signal });
    await wait(1400);
    step({ kind: 'tool_end', tool: tool.name, ok: true, text: tool.result });
    if (line.act === 'approval') {
      this.status(agent, 'waiting', null, run.run_id);
      const summary =
        agent.lang === 'de'
          ? 'Einen Screenshot deines Bildschirms machen'
          : 'Take a screenshot of your screen';
      // No time limit is passed, so the default of 120 real seconds applies whatever the `pace`.
      const { message, outcome } = this.approvals.ask({
        agent,
        channel,
        threadRootId: run.thread_root_id,
        summary,
      });
      // This promise can only reject. Without it, a stopped agent would keep waiting for the
      // person's decision.
      const stopped = new Promise<never>((_, reject) => {
        const withdraw = () => {
          // Reject before withdrawing the approval card. Otherwise, its outcome would let the agent continue.
          reject(signal.reason);
          this.approvals.withdraw(message.id);
        };
        signal.addEventListener('abort', withdraw, { once: true });
      });
      const state = await Promise.race([outcome, stopped]);
      // A denied and an expired request are treated alike: the run goes on and completes with this
      // text.
      if (state !== 'approved') {
        line.text = agent.lang === 'de' ? 'Alles klar, dann lasse ich es.' : 'All right, I’ll leave it.';
      }
      this.status(agent, 'working', line.tool.title, run.run_id);
    }
    typing();
    await wait(1100);
  }

  /** Sends the answer word by word, so that a call can read it aloud while it is being written. */
  private async dictate(run: RunRow, channel: ChannelRow, line: Line, signal: AbortSignal) {
    // Splits after each whitespace character and keeps it, so the pieces joined together give the
    // exact text: "Will do. I" becomes "Will ", "do. " and "I".
    for (const text of line.text.split(/(?<=\s)/)) {
      this.live.toChannel(channel, 'agent.step', addStep(run, this.world.now(), { kind: 'text', text }));
      await sleep(60 * this.pace, undefined, { signal });
    }
  }

  /**
   * Posts the reply, with a mention of `next` if another agent is waiting. Fields in `line.meta`
   * win over the run's own, which lets a proposal turn the message into its card.
   */
  private write(run: RunRow, agent: AgentRow, channel: ChannelRow, line: Line, next?: AgentRow) {
    const handOver = agent.lang === 'de' ? 'übernimmst du den Rest?' : 'could you take the rest?';
    const message = this.talk.say({
      channel,
      threadRootId: run.thread_root_id,
      author: this.world.author(agent.id),
      content: next ? `${line.text}\n\n@${next.slug} ${handOver}` : line.text,
      attachments: line.act === 'file' ? [numbersFile(this.world, agent, channel)] : [],
      meta: {
        run_id: run.run_id,
        steps: run.steps,
        chain_id: run.chain_id ?? run.run_id,
        hop: run.hop,
        ...line.meta,
        ...(line.act === 'draft' ? { mail_draft: mailDraft(this.world, agent) } : {}),
      },
    });
    run.posted = [{ channel_id: channel.id, message_id: message.id, thread_root_id: run.thread_root_id }];
    run.message_id = message.id;
    return message;
  }

  /**
   * Tells clients about the end of the run in every case. Only a failure also leaves a note in the
   * conversation, which `retry` later finds by its run id.
   */
  private finish(run: RunRow, channel: ChannelRow, status: string, error: string | null = null) {
    Object.assign(run, { status, error, finished_at: this.world.now() });
    this.live.toChannel(channel, 'agent.run', runInfo(run));
    if (status !== 'failed') return;
    this.talk.note(channel, run.thread_root_id, {
      kind: 'run_interrupted',
      run_id: run.run_id,
      agent_id: run.agent_id,
      reason: 'connection',
      retry: true,
      source: run.source,
    });
    this.live.toChannel(channel, 'run_errors.changed', { run_id: run.run_id });
  }

  /** Retries a failed run. The second attempt always succeeds. */
  retry(run: RunRow) {
    const agent = this.world.agents.get(run.agent_id);
    const channel = this.world.channels.get(run.channel_id ?? '');
    const prompt = this.world.messageById.get(run.prompt_id ?? '');
    run.dismissed = true;
    const note = (this.world.messages.get(channel?.id ?? '') ?? []).find(
      (one) => one.meta?.kind === 'run_interrupted' && one.meta.run_id === run.run_id,
    );
    if (note) this.talk.updateMeta(note, { retrying: true });
    if (!agent || !channel || !prompt) return;
    // The copy without content leaves the stored prompt alone and keeps the word that caused the
    // failure from matching again. The retry begins a new chain, with no agents waiting behind it.
    void this.run(agent, channel, { ...prompt, content: '' }, { hop: 0, next: [] }).then(() => {
      if (note) this.talk.updateMeta(note, { resolved: true });
    });
  }
}
