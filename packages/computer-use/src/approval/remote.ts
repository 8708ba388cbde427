import type { ToolRequest } from '../requests';
import type { ApprovalLang } from './labels';

const POLL_MS = 3000;
const PATH = '/bolm/os/approvals';

/** The service's record of one decision, as far as it matters here. */
interface OsApproval {
  id: string;
  state: string;
  decided_on?: string | null;
}

export type ApprovalOutcome =
  /** There is no card: ask in another way. */
  | { kind: 'unavailable' }
  | { kind: 'decided'; allow: boolean; decidedOn: string | null }
  | { kind: 'expired' };

export interface ApprovalEnv {
  /** The parsed answer, or null on any failure. */
  api(path: string, method: 'GET' | 'POST', body?: object): Promise<unknown>;
  deviceId(): string;
  deviceName(): string;
  lang(): ApprovalLang;
}

let env: ApprovalEnv | null = null;
/** Who waits for which approval. */
const waiting = new Map<string, (approval: OsApproval) => void>();

export function configureApproval(given: ApprovalEnv): void {
  env = given;
}

/** The service says that someone decided, or that nobody did. */
export function handleApprovalEvent(data: unknown): void {
  const approval = recordOf(data);
  if (approval) waiting.get(approval.id)?.(approval);
}

/** Shows a card in the chat, on all of the person's devices, and waits for the decision. Never fails. */
export async function requestRemoteApproval(
  request: ToolRequest,
  timeoutMs: number,
  summary: string,
  tool = request.tool,
): Promise<ApprovalOutcome> {
  const agentId = request.agent?.id;
  if (!env || !agentId) return { kind: 'unavailable' };
  const created = await ask(env, PATH, 'POST', {
    request_id: request.tool_use_id,
    agent_id: agentId,
    run_id: request.run_id ?? null,
    tool,
    summary,
    timeout_s: Math.round(timeoutMs / 1000),
    device_id: env.deviceId(),
    device_name: env.deviceName(),
    lang: env.lang(),
  });
  if (!created) return { kind: 'unavailable' };
  return outcomeOf(created) ?? decision(env, created.id, timeoutMs);
}

/** By the live event, by asking again and again, or at the deadline: what comes first holds. */
function decision(env: ApprovalEnv, id: string, timeoutMs: number): Promise<ApprovalOutcome> {
  const path = `${PATH}/${encodeURIComponent(id)}`;
  return new Promise((resolve) => {
    let over = false;
    const finish = (outcome: ApprovalOutcome | null) => {
      if (!outcome || over) return;
      over = true;
      waiting.delete(id);
      clearTimeout(poll);
      clearTimeout(deadline);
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
      // A decision that reached the service just before still counts.
      finish(outcomeOf(await ask(env, `${path}/expire`, 'POST')) ?? { kind: 'expired' });
    }, timeoutMs);
    waiting.set(id, (approval) => finish(outcomeOf(approval)));
  });
}

async function ask(
  env: ApprovalEnv,
  path: string,
  method: 'GET' | 'POST',
  body?: object,
): Promise<OsApproval | null> {
  try {
    const answer = (await env.api(path, method, body)) as { approval?: unknown } | null;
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
