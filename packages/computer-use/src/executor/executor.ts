import { setTimeout as wait } from 'node:timers/promises';
import type { AuditEntry } from '@shared/bolm-bridge';
import { serviceNow } from '@shared/service-clock';
import { noteAgentTool } from '../agent-input';
import { addAuditEntry, auditLogStored, finishAuditEntry, hasRun, loadAuditLog } from '../audit-log';
import { actingAgent } from '../cursors/acting';
import { inputCheck } from '../desktop/input-check';
import { CLIPBOARD_CHANGED, TERMINAL_APPEARED } from '../guards/input-guard';
import { interruptible, rejectWhenInterrupted } from '../interruption';
import { overlayActivity, overlayCommand } from '../overlay';
import { DEVICE_WORD } from '../platform';
import { checkToolPermission } from '../policy/decision';
import { missingPermissionFor } from '../policy/mac-permissions';
import { trackAction } from '../policy/rate-limit';
import { lockedScreenBlock } from '../policy/screen-lock';
import { isReadTool, isViewTool, type Tool } from '../policy/tools';
import { asRefusal, blocked, inOneLanguage, Refusal } from '../refusal';
import type { ToolArguments, ToolOutcome, ToolRequest } from '../requests';
import { screenUiCommand } from '../screen-ui';
import { withoutHints } from '../screen-ui/around';
import { isQuestion } from '../screen-ui/rules';
import { isStopped } from '../stopped-runs';
import { desktopTools } from '../tools/all-tools';
import { type ApprovalDecision, requestApproval } from './ask-person';
import { rememberTarget, type Target } from './front-app';
import { type Preparation, prepare } from './prepare';
import { argumentsForLog, runTool } from './run-tool';
import { mayEnterText, terminalFor } from './terminal-target';

const APPROVAL_TIMEOUT_MS = 90_000;
const SHORTEST_APPROVAL_MS = 5000;
const PAUSE_MS = 10;

const STOPPED = new Refusal(
  'Der Nutzer hat dich am Bildschirm angehalten. Nicht erneut versuchen.',
  'You stopped the agent.',
  'Du hast den Agent angehalten.',
);
const CUT_OFF = new Refusal(
  'Zavi Bolm wurde beendet, während das lief. Prüfe erst, was davon geschehen ist, bevor du es wiederholst.',
  'Zavi Bolm was closed while it ran.',
  'Zavi Bolm wurde beendet, während das lief.',
);
const TOO_LATE = new Refusal(
  'Zu spät bestätigt -- der Agent hat nicht mehr gewartet.',
  'Approved too late, the agent no longer waited.',
);
const OVERDUE = new Refusal(
  'Die Anfrage kam zu spät an die Reihe. Es wurde nichts getan.',
  'Its turn came too late. Nothing was done.',
);
const EXPIRED = new Refusal(
  'Der Nutzer hat diese Aktion nicht rechtzeitig bestätigt. Nicht erneut versuchen, außer der Nutzer bittet darum.',
  'Nobody approved it in time.',
  'Niemand hat es rechtzeitig erlaubt.',
);
const TOO_DEEP = new Refusal('Argumente sind zu tief verschachtelt.', 'Its arguments are nested too deeply.');
/** Deepest nesting of arguments. No tool needs more, and they are copied, shown and logged recursively. */
const MAX_DEPTH = 20;

const DEVICE_NAMES: Record<string, string> = { mac: DEVICE_WORD, iphone: 'iPhone', web: 'Web' };

/** Returns why this computer accepts no requests right now, or null. It is called again after each wait. */
export type DeviceBlock = () => Refusal | null;

/** Requests run one after another, so that approvals don't overlap and the clicks of several agents don't mix. */
let chain: Promise<unknown> = Promise.resolve();

/** Checks a request, runs it if it is allowed, and returns its result for the agent. */
export function executeRequest(request: ToolRequest, deviceBlock: DeviceBlock): Promise<ToolOutcome> {
  if (isDeeper(request.args, MAX_DEPTH)) return refuse(request, {}, TOO_DEEP);
  if (request.tool === 'os_overlay') return Promise.resolve(overlayCommand(request));
  // A question on the screen may wait long for the person. It isn't queued, so it doesn't hold up other requests.
  if (request.tool === 'os_screen_ui') return screenUi(request, deviceBlock);
  const outcome = chain.then(() => executeNow(request, deviceBlock));
  // Let other events through before the next request. A click on Stop needs several turns of the event loop.
  chain = outcome.catch(() => {}).then(() => wait(PAUSE_MS));
  return outcome;
}

async function executeNow(request: ToolRequest, deviceBlock: DeviceBlock): Promise<ToolOutcome> {
  // An unknown tool is refused by `checkToolPermission` below.
  const tool = request.tool as Tool;
  const access = request.agent?.os_access;
  const args = frozen(argumentsOf(request));
  const deadline = (Number(request.deadline) || 0) * 1000 || serviceNow() + APPROVAL_TIMEOUT_MS + 30_000;
  await loadAuditLog();

  /** Set once the person was asked, even if nobody answered. */
  let decision: Pick<AuditEntry, 'decidedOn'> = {};
  const refuseNow = (error: Refusal, approvalMethod?: 'denied') =>
    refuse(request, args, error, { approvalMethod, ...decision });
  const halted = () =>
    deviceBlock() ??
    lockedScreenBlock(tool) ??
    (isStopped(request.agent?.id, request.run_id) ? STOPPED : null);
  const blockedNow = (late = TOO_LATE) => halted() ?? (serviceNow() > deadline ? late : null);

  if (hasRun(request.tool_use_id)) return refuseNow(CUT_OFF);
  const first = checkToolPermission(tool, access);
  if (first.decision === 'denied') return refuseNow(first.reason);
  // Checking a long command takes a while, so refuse what was stopped before that.
  const unable = lockedScreenBlock(tool) ?? missingPermissionFor(tool) ?? halted();
  if (unable) return refuseNow(unable);
  const prepared = await prepare(tool, args);
  if (prepared.fail) return refuseNow(prepared.fail);
  if (prepared.block) return refuseNow(alwaysClosed(prepared.block));
  const permission = checkToolPermission(tool, access, prepared);
  if (permission.decision === 'denied') return refuseNow(permission.reason);
  const before = blockedNow(OVERDUE);
  if (before) return refuseNow(before);

  const asks = permission.decision === 'ask';
  const answered = overlayActivity(request, asks ? 'approval' : 'run');
  let target: Target | null = null;
  if (asks) {
    target = await rememberTarget(tool, args, prepared.screen);
    const time = Math.min(APPROVAL_TIMEOUT_MS, deadline - serviceNow() - SHORTEST_APPROVAL_MS);
    const answer = await withoutHints(() =>
      interruptible(halted, (signal) =>
        requestApproval(request, args, prepared.extra, Math.max(SHORTEST_APPROVAL_MS, time), signal),
      ),
    ).finally(answered);
    decision = { decidedOn: answer.decidedOn };
    const ended = answer.ok ? null : halted();
    if (ended) return refuseNow(ended);
    if (answer.ok && serviceNow() > deadline) return refuseNow(TOO_LATE, 'denied');
    if (answer.expired) return refuseNow(EXPIRED, 'denied');
    if (!answer.ok) return refuseNow(declined(answer), 'denied');
    const changed = target && !halted() ? await changedSince(tool, args, prepared, target) : null;
    if (changed) return refuseNow(blockedNow() ?? changed);
  }

  const after = blockedNow();
  if (after) return refuseNow(after);
  if (asks) overlayActivity(request, 'run', false);

  trackAction();
  const { decidedOn } = decision;
  const entry = await addAuditEntry({
    ...auditBase(request, args),
    requestId: request.tool_use_id,
    approved: true,
    approvalMethod: asks ? 'user' : 'auto',
    ...(decidedOn && { decidedOn }),
  });
  // If the application crashes, the service repeats the request, and only the log on the disk prevents a second run.
  if (!isViewTool(tool) && !isReadTool(tool)) await auditLogStored();
  return timed(entry.id, async () => {
    const ended = blockedNow(OVERDUE);
    if (ended) throw ended;
    noteAgentTool(tool);
    const { clipboard, forTerminal } = prepared;
    const check = { clipboard, forTerminal, elsewhere: target?.elsewhere };
    const run = () => inputCheck.run(check, runTool, tool, args, prepared);
    // Don't wait for a stopped action that hangs, since all other requests are queued behind it.
    const result = await interruptible(halted, (signal) =>
      rejectWhenInterrupted(signal, actingAgent.run(request.agent, run)),
    );
    noteAgentTool(tool);
    return { result };
  });
}

async function refuse(
  request: ToolRequest,
  args: ToolArguments,
  error: Refusal,
  { approvalMethod = 'blocked', ...decision }: Partial<Pick<AuditEntry, 'approvalMethod' | 'decidedOn'>> = {},
): Promise<ToolOutcome> {
  await addAuditEntry({
    ...auditBase(request, args),
    approved: false,
    approvalMethod,
    ...logged(error),
    ...decision,
  });
  return { error };
}

/** Brings the target back. Returns a refusal if the action would now do something that wasn't allowed, or null. */
async function changedSince(
  tool: Tool,
  args: ToolArguments,
  { forTerminal, clipboard }: Preparation,
  target: Target,
) {
  const screen = await target.bringBack();
  if (clipboard !== undefined && (await desktopTools.readClipboard()) !== clipboard) return CLIPBOARD_CHANGED;
  if (!screen) return null;
  const appeared = !forTerminal && (await mayEnterText(tool)) && (await terminalFor(tool, args, screen));
  return appeared ? TERMINAL_APPEARED : target.elsewhere(screen);
}

function alwaysClosed(block: Refusal): Refusal {
  const { message, english, german } = blocked(block);
  return new Refusal(
    `${message}. Schlüssel, Passwörter, Browser-Daten und die Daten von Zavi Bolm sind für Agents immer tabu -- nicht erneut versuchen.`,
    `${english}.`,
    `${german}.`,
  );
}

/** The agent gets the same text whether the person declined or nobody answered. The log tells the two apart. */
function declined({ decidedOn, answered }: ApprovalDecision): Refusal {
  const where = decidedOn ? ` (${DEVICE_NAMES[decidedOn] ?? decidedOn})` : '';
  return new Refusal(
    `Der Nutzer hat diese Aktion abgelehnt${where}. Nicht erneut versuchen.`,
    answered ? `You declined${where}.` : 'Nobody approved it.',
    answered ? `Du hast das abgelehnt${where}.` : 'Niemand hat es erlaubt.',
  );
}

async function screenUi(request: ToolRequest, deviceBlock: DeviceBlock): Promise<ToolOutcome> {
  const args = argumentsOf(request);
  await loadAuditLog();
  const ended = deviceBlock() ?? (isStopped(request.agent?.id, request.run_id) ? STOPPED : null);
  if (ended) return refuse(request, args, ended);
  const locked = lockedScreenBlock(request.tool);
  if (locked) return { error: locked };
  const shows = args.op !== 'clear' && args.op !== 'remove';
  const answered = shows ? overlayActivity(request, 'run', false) : () => {};
  const entry = await addAuditEntry({ ...auditBase(request, args), approved: true, approvalMethod: 'auto' });
  return timed(entry.id, async () => {
    const outcome = await screenUiCommand(request);
    if (isQuestion(args)) answered();
    return 'error' in outcome ? { error: inOneLanguage(outcome.error) } : outcome;
  });
}

/** Runs an action and adds its duration and error to its log entry. Returns an error instead of throwing it. */
async function timed(entryId: string, run: () => Promise<ToolOutcome>): Promise<ToolOutcome> {
  const start = Date.now();
  const outcome = await run().catch((error): ToolOutcome => ({ error: asRefusal(error) }));
  const error = 'error' in outcome && logged(outcome.error);
  await finishAuditEntry(entryId, { durationMs: Date.now() - start, ...error });
  return outcome;
}

const logged = ({
  message,
  english,
  german,
}: Refusal): Pick<AuditEntry, 'error' | 'errorDe' | 'errorEn'> => ({
  error: message,
  ...(german !== message && { errorDe: german }),
  ...(english !== message && { errorEn: english }),
});

const auditBase = ({ tool, agent, run_id: runId }: ToolRequest, args: ToolArguments) => ({
  tool,
  args: argumentsForLog(tool, args),
  agentId: agent?.id ?? null,
  agentName: agent?.name ?? null,
  runId: runId ?? null,
});

const argumentsOf = ({ args }: ToolRequest): ToolArguments =>
  typeof args === 'object' && args && !Array.isArray(args) ? (args as ToolArguments) : {};

const isDeeper = (value: unknown, levels: number): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (levels === 0 || Object.values(value).some((inner) => isDeeper(inner, levels - 1)));

/** Returns a frozen copy, so that nothing can change between the question and the run. */
function frozen(args: ToolArguments): ToolArguments {
  const copy = structuredClone(args);
  freeze(copy);
  return copy;
}

function freeze(value: unknown): void {
  if (typeof value !== 'object' || !value) return;
  Object.freeze(value);
  for (const inner of Object.values(value)) freeze(inner);
}
