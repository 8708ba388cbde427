import { type Fields, isRecord, isText } from 'bolm-ui/fields';
import type { MessageMeta } from '@/lib/records/messages';
import type { SetupAction, SetupFlow } from '@/lib/records/setup';
import { findMessage } from '@/store/conversations/message-lists';
import { applyMessageUpdate } from '@/store/conversations/messages';
import { isSetupActionMessage } from '../message-facts';

const textOf = (value: unknown): string => (value == null ? '' : String(value));

// Reading an action

const isFinal = (state: string | undefined) => ['done', 'dismissed', 'failed'].includes(state ?? '');

/** Returns whether the action ended with this change. */
export const setupActionFinished = (previous: SetupAction | null | undefined, next: SetupAction): boolean =>
  isFinal(next.state) && !isFinal(previous?.state);

/** The actions that the service carries out itself, and the fields of each that the person may change. */
const SERVER_SIDE_FIELDS: Record<string, { editable: string[]; named: boolean }> = {
  create_org: { editable: ['name'], named: true },
  create_agent: { editable: ['name', 'job', 'instructions'], named: true },
  create_channel: { editable: ['name', 'description'], named: true },
  change_agent: { editable: [], named: false },
};

const serverSide = ({ type }: SetupAction) =>
  Object.hasOwn(SERVER_SIDE_FIELDS, type) ? SERVER_SIDE_FIELDS[type] : undefined;

export function setupActionSide(action: SetupAction): 'server' | 'client' {
  if (action.side === 'server' || action.side === 'client') return action.side;
  return serverSide(action) ? 'server' : 'client';
}

export const setupActionEditable = (action: SetupAction): string[] =>
  Array.isArray(action.editable) ? action.editable : (serverSide(action)?.editable ?? []);

/** Returns the fields that the person changed, or null if there are none. */
export function setupActionEdits(
  action: SetupAction,
  entered: Record<string, string>,
): Record<string, string> | null {
  const edits = setupActionEditable(action)
    .filter((field) => Object.hasOwn(entered, field))
    .map((field) => [field, entered[field]!.trim()] as const)
    .filter(([field, value]) => value !== textOf(action.params?.[field]).trim());
  return edits.length > 0 ? Object.fromEntries(edits) : null;
}

/** Returns whether the action can be accepted. If it creates something, that needs a name. */
export const setupActionComplete = (action: SetupAction, entered: Record<string, string>): boolean =>
  !serverSide(action)?.named || textOf(entered.name ?? action.params?.name).trim() !== '';

const SETUP_ERROR_CODES = new Set([
  'privacy_first',
  'privacy_module_off',
  'admin_required',
  'needs_org',
  'runtime_ack_required',
  'org_failed',
  'channel_failed',
  'already_done',
  'interrupted',
  'client_failed',
  'internal',
  'invalid_params',
  'already_decided',
  'not_found',
  'not_verified',
  'guide_locked',
  'email_unverified',
  'unavailable',
]);

export const setupErrorKey = (code: string | null | undefined): string | null =>
  code && SETUP_ERROR_CODES.has(code) ? `setupCard.error.${code}` : null;

export const stringList = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((entry) => isText(entry) && entry.trim() !== '') : [];

/** Returns the agent or channel that a finished action created or changed, so that the card can open it. */
export function setupActionTarget(action: SetupAction): { kind: 'agent' | 'channel'; id: string } | null {
  if (action.state !== 'done') return null;
  const { agent_id: agentId, channel_id: channelId } = action.result ?? {};
  if (action.type === 'create_agent' || action.type === 'change_agent') {
    return isText(agentId) ? { kind: 'agent', id: agentId } : null;
  }
  return action.type === 'create_channel' && isText(channelId) ? { kind: 'channel', id: channelId } : null;
}

const PATCHED_FIELDS = [
  'state',
  'params',
  'result',
  'error',
  'open',
  'decided_at',
  'completed_at',
  'opened_at',
  'title',
  'body',
] as const satisfies (keyof SetupAction)[];

export type SetupActionPatch = Partial<Pick<SetupAction, (typeof PATCHED_FIELDS)[number]>>;

export function mergeSetupAction(
  action: SetupAction,
  patch: SetupActionPatch | null | undefined,
): SetupAction {
  if (!patch) return action;
  const set = PATCHED_FIELDS.filter((field) => patch[field] !== undefined);
  return { ...action, ...Object.fromEntries(set.map((field) => [field, patch[field]])) };
}

export function patchSetupAction(
  channelId: string,
  messageId: string,
  patch: SetupActionPatch | null | undefined,
): void {
  const message = patch && findMessage(channelId, messageId);
  if (!message || !isSetupActionMessage(message.author.type, message.meta)) return;
  const before = message.meta as unknown as SetupAction;
  // The live event with the final state may arrive before the response that the action has begun.
  if (isFinal(before.state) && patch.state && !isFinal(patch.state)) return;
  const action = mergeSetupAction(before, patch);
  applyMessageUpdate({ ...message, meta: action as unknown as MessageMeta });
}

// Setup screens of this client

/** The settings that show whether the task of a setup screen is done. Each screen provides only its own fields. */
export interface SetupSnapshot {
  privacy?: { enabled?: boolean; auto_detect?: boolean } | null;
  moduleStatus?: string | null;
  mailboxes?: number;
  runtimeState?: string | null;
}

export function setupScreenSatisfied(flow: SetupFlow, snapshot: SetupSnapshot): boolean {
  switch (flow.screen) {
    case 'privacy_settings':
      return snapshot.privacy?.enabled === true && snapshot.privacy.auto_detect === true;
    case 'module_connect':
      return snapshot.moduleStatus === 'connected';
    case 'agent_mailbox':
      return (snapshot.mailboxes ?? 0) > 0;
    case 'runtime_connect':
      return snapshot.runtimeState === 'connected';
    default:
      return false;
  }
}

export function statusText(detail: unknown): string | null {
  const status = isRecord(detail) ? detail.status : null;
  const inner = isRecord(status) ? status.status : status;
  return isText(inner) ? inner : null;
}

// Deciding

/** The functions that a setup card provides for its action. */
export interface SetupActionHandlers {
  decide: (
    actionId: string,
    accept: boolean,
    edits?: Record<string, string> | null,
  ) => Promise<{ action?: SetupActionPatch; open?: SetupFlow | null }>;
  complete: (actionId: string, ok: boolean) => Promise<{ action?: SetupActionPatch }>;
  openFlow: (flow: SetupFlow) => Promise<void>;
  snapshot: (flow: SetupFlow) => Promise<SetupSnapshot | null>;
  apply: (action: SetupActionPatch | undefined) => void;
}

export type SetupErrorResult =
  | { kind: 'decided' }
  | { kind: 'error'; code: string | null; message: string; field: string | null; status: unknown };

const asErrorRecord = (value: unknown): Fields => (isRecord(value) ? value : { message: String(value) });

/** Converts a failure for the card. If the response contains the action's current state, it is applied first. */
export function setupErrorResult(
  failure: unknown,
  { apply }: Pick<SetupActionHandlers, 'apply'>,
): SetupErrorResult {
  const { code, message, status, detail } = asErrorRecord(failure);
  const { action, field } = isRecord(detail) ? detail : {};
  if (isRecord(action)) apply(action as SetupActionPatch);
  if (code === 'already_decided') return { kind: 'decided' };
  return {
    kind: 'error',
    code: isText(code) ? code : null,
    message: textOf(message),
    field: isText(field) ? field : null,
    status,
  };
}

export async function dismissSetupAction(
  handlers: Pick<SetupActionHandlers, 'decide' | 'apply'>,
  actionId: string,
): Promise<SetupErrorResult | { kind: 'dismissed' }> {
  try {
    const { action } = await handlers.decide(actionId, false);
    handlers.apply(action);
    return { kind: 'dismissed' };
  } catch (failure) {
    return setupErrorResult(failure, handlers);
  }
}
