import type { StageAgent, StageReply } from '@shared/ipc/kinds/stage';
import { clockAhead } from '@shared/service-clock';
import { overlayLook } from '../overlay';
import type { ToolArguments, ToolRequest } from '../requests';
import { dependencies } from '../setup';
import { around, hiddenMs } from './around';
import { isQuestion, patienceMs, replyTimeoutMs } from './rules';
import { openStage } from './stage-window';

const MOST_ERROR = 500;
const SOONEST_MS = 1000;
const UNAVAILABLE = { error: 'On-screen hints are not available right now.' };

/** The result that an agent gets for a command to the stage. Errors are in English. */
export type StageOutcome = { result: unknown } | { error: string };

interface Waiting {
  agentId: string;
  asks: boolean;
  /** Set once the page has been sent the command. */
  timer?: NodeJS.Timeout;
  settle(outcome: StageOutcome): void;
}

const waiting = new Map<number, Waiting>();
let latest = 0;

/** Sends a command to the stage's page. Resolves with the page's reply, which for a question is the person's answer. */
export function tellStage({ agent, deadline }: ToolRequest, args: ToolArguments): Promise<StageOutcome> {
  const seq = ++latest;
  const agentId = agent?.id ?? '';
  const command: Waiting = { agentId, asks: isQuestion(args), settle: () => {} };
  waiting.set(seq, command);
  const outcome = new Promise<StageOutcome>((settle) => {
    command.settle = settle;
  });
  void openStage(pageClosed).then((loaded) => {
    // The person may have stopped the agent while the page was loading.
    if (!waiting.has(seq)) return;
    if (!loaded) return settle(seq, UNAVAILABLE);
    const now = Date.now();
    const until = deadline ? deadline * 1000 + clockAhead() : null;
    const waitMs = patienceMs(until, now);
    giveUpLater(seq, command, replyTimeoutMs(args, until, now), now + waitMs);
    const sender = lookOf(agentId, agent?.name);
    dependencies().host.sendTo('stage', 'onscreen:command', {
      seq,
      now,
      waitMs,
      agent: sender,
      args,
      ...around(),
    });
  });
  return outcome;
}

/** Ends a command that has no reply after `ms`. A question that an approval hid gets more time, until `latest`. */
function giveUpLater(seq: number, command: Waiting, ms: number, latest: number): void {
  const before = hiddenMs();
  command.timer = setTimeout(() => {
    const hidden = command.asks ? hiddenMs() - before : 0;
    const left = latest - Date.now();
    if (hidden > 0 && left > 0)
      return giveUpLater(seq, command, Math.min(Math.max(SOONEST_MS, hidden), left), latest);
    settle(seq, command.asks ? unanswered('timeout') : { error: 'On-screen hints did not respond.' });
  }, ms);
}

const unanswered = (reason: string): StageOutcome => ({ result: { answer: null, reason } });

function settle(seq: number, outcome: StageOutcome): void {
  const command = waiting.get(seq);
  waiting.delete(seq);
  clearTimeout(command?.timer);
  command?.settle(outcome);
}

/** Handles a reply of the page. A late reply is ignored. */
export const takeReply = (reply: StageReply): void =>
  settle(
    reply.seq,
    'error' in reply ? { error: reply.error.slice(0, MOST_ERROR) } : { result: reply.result },
  );

function pageClosed(): void {
  for (const [seq, { timer }] of waiting)
    if (timer) settle(seq, { error: 'The on-screen hints were closed.' });
}

/** Removes what this agent shows or, for null, what all of them show. Questions end without waiting for the page. */
export function clearStage(agentId: string | null, reason: string): void {
  for (const [seq, command] of waiting) {
    if (agentId !== null && command.agentId !== agentId) continue;
    if (command.asks) settle(seq, unanswered(reason));
    else if (!command.timer) settle(seq, UNAVAILABLE);
  }
  dependencies().host.sendTo('stage', 'onscreen:clear', { agentId, reason });
}

function lookOf(id: string, name = ''): StageAgent {
  const look = overlayLook(id);
  return {
    id,
    name: look?.name || name,
    icon: look?.icon ?? null,
    avatarColor: look?.avatar_color ?? null,
    guide: look?.guide === true,
  };
}
