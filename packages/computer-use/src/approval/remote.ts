import { setTimeout as pause } from 'node:timers/promises';
import { serviceNow } from '@shared/service-clock';
import type { ToolRequest } from '../requests';
import { dependencies } from '../setup';
import { expectCard, type OsApproval, recogniseCard } from './expected-cards';
import { type Asker, conversationSince } from './find-card';
import type { ApprovalLang } from './labels';

const POLL_MS = 3000;
/** How long to wait for the service's response after a matching card has arrived. */
const NAMING_MS = 2000;
const PATH = '/bolm/os/approvals';

interface Decided {
  kind: 'decided';
  allow: boolean;
  decidedOn: string | null;
}

type ApprovalOutcome =
  /** No card is known to exist, so the person must be asked in another way. */
  { kind: 'unavailable'; lost?: LostCard } | Decided | { kind: 'expired' };

/** A card that the service may have created although its response got lost. */
export interface LostCard {
  /** Resolves if the card exists after all and the person decides on it. */
  decided: Promise<Decided>;
  /** Closes the card as soon as it is found, with the answer that was given elsewhere or, for null, as expired. */
  settle(allow: boolean | null): Promise<void>;
}

interface ApprovalEnv {
  /**
   * Returns the parsed response, or null on failure. Throws if a successful response isn't JSON. Uses the current
   * person's token unless one is given.
   */
  api(path: string, method: 'GET' | 'POST', body?: object, token?: string): Promise<unknown>;
  token(): string | null;
  deviceId(): string;
  deviceName(): string;
  lang(): ApprovalLang;
}

let env: ApprovalEnv | null = null;

/** An approval that the person can still give or refuse. */
interface WaitingApproval {
  id: string;
  agentId: string;
  agentName: string;
  tool: string;
  /** The full text of the card in the chat. */
  summary: string;
  expiresAt: number;
}

interface Waiting extends WaitingApproval {
  hear(approval: OsApproval): void;
  callOff(): Promise<void>;
}

const waiting = new Map<string, Waiting>();
const listeners = new Set<() => void>();

/** Oldest first. */
export const waitingApprovals = (): WaitingApproval[] => [...waiting.values()];

/** Calls the listener whenever an approval starts or stops waiting. Returns the unsubscribe function. */
export function onWaitingApprovals(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

const announce = () => {
  for (const listener of listeners) listener();
};

/**
 * Sends the person's decision from this computer, with the same effect as on the card in the chat. Returns false if the
 * approval wasn't waiting before, or if it still is afterwards.
 */
export async function decideApproval(id: string, allow: boolean): Promise<boolean> {
  if (!env || !waiting.has(id)) return false;
  const path = `${PATH}/${encodeURIComponent(id)}`;
  await env.api(`${path}/decide`, 'POST', { allow, device: 'mac' }).catch(() => null);
  // The decision may have arrived even if the response got lost, so read the record.
  const approval = await ask(env, path, 'GET');
  if (approval) waiting.get(id)?.hear(approval);
  return !waiting.has(id);
}

export function configureApproval(given: ApprovalEnv): void {
  env = given;
}

/** Withdraws all waiting approvals and lets their cards expire. Resolves once the service has been notified. */
export const callOffApprovals = (): Promise<unknown> =>
  Promise.all([...waiting.values()].map(({ callOff }) => callOff()));

/** Handles an approval's state as the service reports it: pending, decided or expired. */
export function handleApprovalEvent(data: unknown): void {
  const approval = recordOf(data);
  if (!approval) return;
  waiting.get(approval.id)?.hear(approval);
  recogniseCard(approval);
}

interface CardMessage {
  id?: unknown;
  author?: { type?: unknown } | null;
  meta?: { kind?: unknown; deleted?: unknown } | null;
  deleted?: unknown;
}

/** Handles a new card in the chat. The message doesn't say whether the card was decided, so it counts as pending. */
export function handleApprovalMessage(data: unknown): void {
  const { id, author, meta } = (data ?? {}) as CardMessage;
  if (author?.type === 'system' && meta?.kind === 'os_approval')
    handleApprovalEvent({ ...meta, id, state: 'pending' });
}

/** Withdraws the question when its card is deleted from the chat. */
export function handleMessageUpdate(data: unknown): void {
  const { id, deleted, meta } = (data ?? {}) as CardMessage;
  if (deleted || meta?.deleted) void waiting.get(String(id))?.callOff();
}

/**
 * Shows a card in the chat, on all of the person's devices, and waits for the decision. Never fails. When `signal`
 * ends the question, the card expires too.
 */
export async function requestRemoteApproval(
  request: ToolRequest,
  timeoutMs: number,
  summary: string,
  tool = request.tool,
  signal?: AbortSignal,
): Promise<ApprovalOutcome> {
  const agentId = request.agent?.id;
  if (!env || !agentId) return { kind: 'unavailable' };
  const asked = env;
  const token = asked.token();
  const body = {
    request_id: request.tool_use_id,
    agent_id: agentId,
    run_id: request.run_id ?? null,
    tool,
    summary,
    timeout_s: Math.round(timeoutMs / 1000),
    device_id: asked.deviceId(),
    device_name: asked.deviceName(),
    lang: asked.lang(),
  };
  const follow = (card: OsApproval): ApprovalOutcome | Promise<ApprovalOutcome> => {
    const agentName = request.agent?.name ?? '';
    const expiresAt = Date.now() + timeoutMs;
    const question = { id: card.id, agentId, agentName, tool, summary, expiresAt };
    return outcomeOf(card) ?? decision(asked, question, token, signal);
  };
  const at = serviceNow();
  const expected = expectCard({ ...body, user_id: dependencies().host.getPerson() }, timeoutMs);
  const response = ask(asked, PATH, 'POST', body);
  const first = await Promise.race([response, expected.seen]);
  // Another computer of this person may have the same name and ask the same. Only the response tells the cards apart.
  const created =
    first && ((await Promise.race([response, pause(NAMING_MS, null, { ref: false })])) ?? first);
  if (!created) {
    searchCard(asked, { agentId, runId: body.run_id, at }, token, expected.isOpen);
    return { kind: 'unavailable', lost: lostCard(asked, expected.seen, follow, token) };
  }
  expected.isKnown(created.id);
  return follow(created);
}

/** Looks for the card in the conversation, since its live event may have got lost together with the response. */
function searchCard(env: ApprovalEnv, asker: Asker, token: string | null, isOpen: () => boolean): void {
  const ask = (path: string, method: 'GET' | 'POST') => env.api(path, method, undefined, token ?? undefined);
  const look = conversationSince(ask, asker);
  const search = async () => {
    const messages = await look().catch(() => null);
    if (messages) messages.forEach(handleApprovalMessage);
    else if (isOpen()) setTimeout(search, POLL_MS).unref();
  };
  void search();
}

function lostCard(
  env: ApprovalEnv,
  seen: Promise<OsApproval>,
  follow: (card: OsApproval) => ApprovalOutcome | Promise<ApprovalOutcome>,
  token: string | null,
): LostCard {
  let settled = false;
  return {
    decided: new Promise((resolve) => {
      void seen.then(async (card) => {
        const outcome = settled ? null : await follow(card);
        if (outcome?.kind === 'decided') resolve(outcome);
      });
    }),
    async settle(allow) {
      settled = true;
      const { id } = await seen;
      const path = `${PATH}/${encodeURIComponent(id)}`;
      const answer = { allow, device: 'mac' };
      const isDelivered =
        allow !== null &&
        (await env.api(`${path}/decide`, 'POST', answer, token ?? undefined).catch(() => null));
      const open = waiting.get(id);
      if (isDelivered) open?.hear({ id, state: allow ? 'approved' : 'denied' });
      else await (open ? open.callOff() : ask(env, `${path}/expire`, 'POST', undefined, token ?? undefined));
    },
  };
}

/** Waits for the first of these: a live event, a polled decision, the deadline or a withdrawal of the question. */
function decision(
  env: ApprovalEnv,
  question: WaitingApproval,
  token: string | null,
  signal?: AbortSignal,
): Promise<ApprovalOutcome> {
  const { id, expiresAt } = question;
  const path = `${PATH}/${encodeURIComponent(id)}`;
  return new Promise((resolve) => {
    let over = false;
    const finish = (outcome: ApprovalOutcome | null) => {
      if (!outcome || over) return;
      over = true;
      waiting.delete(id);
      clearTimeout(poll);
      clearTimeout(deadline);
      signal?.removeEventListener('abort', callOff);
      announce();
      resolve(outcome);
    };
    const pollLater = () =>
      setTimeout(async () => {
        finish(outcomeOf(await ask(env, path, 'GET')));
        if (!over && !late) poll = pollLater();
      }, POLL_MS);
    let late = false;
    let poll = pollLater();
    const deadline = setTimeout(async () => {
      late = true;
      clearTimeout(poll);
      // A decision that reached the service just before the deadline still counts.
      finish(outcomeOf(await ask(env, `${path}/expire`, 'POST')) ?? { kind: 'expired' });
    }, expiresAt - Date.now());
    const callOff = async () => {
      finish({ kind: 'expired' });
      // Try the old token first, since the person may have signed out, then the current one, in case it was renewed.
      const expired = await ask(env, `${path}/expire`, 'POST', undefined, token ?? undefined);
      if (!expired) await ask(env, `${path}/expire`, 'POST');
    };
    waiting.set(id, { ...question, callOff, hear: (approval) => finish(outcomeOf(approval)) });
    announce();
    signal?.addEventListener('abort', callOff);
    if (signal?.aborted) void callOff();
  });
}

async function ask(
  env: ApprovalEnv,
  path: string,
  method: 'GET' | 'POST',
  body?: object,
  token?: string,
): Promise<OsApproval | null> {
  try {
    const answer = (await env.api(path, method, body, token)) as { approval?: unknown } | null;
    return recordOf(answer?.approval);
  } catch {
    return null;
  }
}

function recordOf(data: unknown): OsApproval | null {
  const record = data as OsApproval | null | undefined;
  return typeof record?.id === 'string' && record.id ? record : null;
}

function outcomeOf(approval: OsApproval | null): ApprovalOutcome | null {
  if (approval?.state === 'approved' || approval?.state === 'denied') {
    const decidedOn = typeof approval.decided_on === 'string' ? approval.decided_on : null;
    return { kind: 'decided', allow: approval.state === 'approved', decidedOn };
  }
  return approval?.state === 'expired' ? { kind: 'expired' } : null;
}
