import type { AuditEntry } from '@shared/bolm-bridge';
import { noteAgentTool } from '../agent-input';
import { addAuditEntry, finishAuditEntry, loadAuditLog } from '../audit-log';
import { TERMINAL_APPEARED } from '../guards/input-guard';
import { interruptible } from '../interruption';
import { overlayActivity, overlayCommand } from '../overlay';
import { DEVICE_WORD } from '../platform';
import { checkToolPermission } from '../policy/decision';
import { missingPermissionFor } from '../policy/mac-permissions';
import { trackAction } from '../policy/rate-limit';
import { lockedScreenBlock } from '../policy/screen-lock';
import type { Tool } from '../policy/tools';
import type { ToolArguments, ToolOutcome, ToolRequest } from '../requests';
import { screenUiCommand } from '../screen-ui';
import { isStopped } from '../stopped-runs';
import { desktopTools } from '../tools/all-tools';
import { requestApproval } from './ask-person';
import { terminalInFront } from './front-app';
import { isTerminalKnown, type Preparation, prepare } from './prepare';
import { runTool } from './run-tool';

const APPROVAL_TIMEOUT_MS = 90_000;
const SHORTEST_APPROVAL_MS = 5000;

const STOPPED = 'Der Nutzer hat dich am Bildschirm angehalten. Nicht erneut versuchen.';
const TOO_LATE = 'Zu spät bestätigt -- der Agent hat nicht mehr gewartet.';
const EXPIRED =
  'Der Nutzer hat diese Aktion nicht rechtzeitig bestätigt. Nicht erneut versuchen, außer der Nutzer bittet darum.';
const ALWAYS_CLOSED =
  'Schlüssel, Passwörter, Browser-Daten und die Daten von Zavi Bolm sind für Agents immer tabu -- nicht erneut versuchen.';

const DEVICE_NAMES: Record<string, string> = { mac: DEVICE_WORD, iphone: 'iPhone', web: 'Web' };

/** Why this computer takes nothing right now, or null; asked again whenever time has passed. */
export type DeviceBlock = () => string | null;

/** No two approvals stand on top of each other, and no two agents' clicks mix. */
let chain: Promise<unknown> = Promise.resolve();

/** Decides on a request, runs it if it may, and answers the agent. */
export function executeRequest(request: ToolRequest, deviceBlock: DeviceBlock): Promise<ToolOutcome> {
  if (request.tool === 'os_overlay') return Promise.resolve(overlayCommand(request));
  // A question on the screen waits for the person, and nobody waits for it.
  if (request.tool === 'os_screen_ui') return screenUi(request);
  const outcome = chain.then(() => executeNow(request, deviceBlock));
  chain = outcome.catch(() => {});
  return outcome;
}

async function executeNow(request: ToolRequest, deviceBlock: DeviceBlock): Promise<ToolOutcome> {
  const { tool } = request;
  const access = request.agent?.os_access;
  const args = frozen(argumentsOf(request));
  const deadline = (Number(request.deadline) || 0) * 1000 || Date.now() + APPROVAL_TIMEOUT_MS + 30_000;
  // From here on an entry takes no time: nothing can happen between the last check and the run.
  await loadAuditLog();

  /** Set once someone was asked, even when nobody answered. */
  let decision: Pick<AuditEntry, 'decidedOn'> = {};
  const refuse = async (error: string, approvalMethod: 'blocked' | 'denied' = 'blocked') => {
    await addAuditEntry({ ...auditBase(request, args), approved: false, approvalMethod, error, ...decision });
    return { error };
  };
  const halted = () =>
    deviceBlock() ??
    lockedScreenBlock(tool) ??
    (isStopped(request.agent?.id, request.run_id) ? STOPPED : null);
  const blockedNow = () => halted() ?? (Date.now() > deadline ? TOO_LATE : null);

  const first = checkToolPermission(tool, access);
  if (first.decision === 'denied') return refuse(first.reason);
  const unable = lockedScreenBlock(tool) ?? missingPermissionFor(tool);
  if (unable) return refuse(unable);
  const prepared = await prepare(tool, args);
  if (prepared.fail) return refuse(prepared.fail);
  if (prepared.block) return refuse(`Gesperrt: ${prepared.block}. ${ALWAYS_CLOSED}`);
  const permission = checkToolPermission(tool, access, prepared);
  if (permission.decision === 'denied') return refuse(permission.reason);
  const before = blockedNow();
  if (before) return refuse(before);

  const asks = permission.decision === 'ask';
  overlayActivity(request, asks ? 'approval' : 'run');
  if (asks) {
    const time = Math.min(APPROVAL_TIMEOUT_MS, deadline - Date.now() - SHORTEST_APPROVAL_MS);
    const answer = await requestApproval(request, args, prepared.extra, Math.max(SHORTEST_APPROVAL_MS, time));
    decision = { decidedOn: answer.decidedOn };
    if (answer.ok && Date.now() > deadline) return refuse(TOO_LATE, 'denied');
    if (answer.expired) return refuse(EXPIRED, 'denied');
    if (!answer.ok) return refuse(declined(answer.decidedOn), 'denied');
  }

  const changed = await changedSince(tool, args, prepared);
  const after = changed ?? blockedNow();
  if (after) return refuse(after);
  if (asks) overlayActivity(request, 'run', false);

  trackAction();
  const { decidedOn } = decision;
  const entry = await addAuditEntry({
    ...auditBase(request, args),
    approved: true,
    approvalMethod: asks ? 'user' : 'auto',
    ...(decidedOn && { decidedOn }),
  });
  return timed(entry.id, async () => {
    noteAgentTool(tool);
    // An unknown tool was refused by its first check.
    const result = await interruptible(halted, () =>
      runTool(tool as Tool, args, prepared.approvedReal, isTerminalKnown(tool, args, prepared)),
    );
    noteAgentTool(tool);
    return { result };
  });
}

/** What the person saw must still be what happens. */
async function changedSince(tool: string, args: ToolArguments, prepared: Preparation) {
  const { paste } = prepared.extra;
  if (paste && (await desktopTools.readClipboard()) !== paste.text)
    return 'Die Zwischenablage hat sich seit der Freigabe geändert -- nichts eingefügt.';
  if (!isTerminalKnown(tool, args, prepared) && (await terminalInFront()) !== null) return TERMINAL_APPEARED;
  return null;
}

const declined = (device: string | null): string =>
  `Der Nutzer hat diese Aktion abgelehnt${device ? ` (${DEVICE_NAMES[device] ?? device})` : ''}. Nicht erneut versuchen.`;

async function screenUi(request: ToolRequest): Promise<ToolOutcome> {
  const args = argumentsOf(request);
  const base = auditBase(request, args);
  if (isStopped(request.agent?.id, request.run_id)) {
    await addAuditEntry({ ...base, approved: false, approvalMethod: 'blocked', error: STOPPED });
    return { error: STOPPED };
  }
  const locked = lockedScreenBlock(request.tool);
  if (locked) return { error: locked };
  if (args.op !== 'clear' && args.op !== 'remove') overlayActivity(request, 'run', false);
  const entry = await addAuditEntry({ ...base, approved: true, approvalMethod: 'auto' });
  return timed(entry.id, () => screenUiCommand(request));
}

/** Runs it and completes its entry in the log; a failure is an answer too. */
async function timed(entryId: string, run: () => Promise<ToolOutcome>): Promise<ToolOutcome> {
  const start = Date.now();
  const outcome = await run().catch(
    (error): ToolOutcome => ({ error: (error as Error).message || String(error) }),
  );
  const error = 'error' in outcome && outcome.error;
  await finishAuditEntry(entryId, { durationMs: Date.now() - start, ...(error && { error }) });
  return outcome;
}

const auditBase = ({ tool, agent, run_id: runId }: ToolRequest, args: ToolArguments) => ({
  tool,
  args,
  agentId: agent?.id ?? null,
  agentName: agent?.name ?? null,
  runId: runId ?? null,
});

const argumentsOf = ({ args }: ToolRequest): ToolArguments =>
  typeof args === 'object' && args && !Array.isArray(args) ? (args as ToolArguments) : {};

/** A copy that nothing can change between the question and the run. */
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
