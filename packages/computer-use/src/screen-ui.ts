import { powerMonitor } from 'electron';
import { overlayEvents, overlaySetProgress } from './overlay';
import { getPermissions } from './policy/permissions';
import type { ToolArguments, ToolRequest } from './requests';
import { clearStage, type StageOutcome, takeReply, tellStage } from './screen-ui/commands';
import { progressOf } from './screen-ui/rules';
import { registerStageWindow } from './screen-ui/stage-window';
import { dependencies } from './setup';

export { screenUiDodge } from './screen-ui/stage-window';

/** Agents whose hints the person has hidden. They can show new ones only after their current work here has ended. */
const hiddenFor = new Set<string>();
/** The id that each agent gave to its progress line. The capsule shows that line. */
const progressIds = new Map<string, string>();

export function registerScreenUiIPC(): void {
  const { host } = dependencies();
  registerStageWindow();
  host.listen('onscreen:reply', takeReply);
  host.listen('onscreen:hidden', (agentIds) => {
    for (const id of agentIds) hiddenFor.add(id);
  });
  overlayEvents.on('stopping', (agentId) => clear(agentId, 'run_ended'));
  overlayEvents.on('ended', (agentId) => {
    hiddenFor.delete(agentId);
    clear(agentId, 'run_ended');
  });
  overlayEvents.on('hide-hints', () =>
    host.sendTo('stage', 'onscreen:hide-all', { reason: 'hidden_by_user' }),
  );
  overlayEvents.on('reset', screenUiReset);
  powerMonitor.on('lock-screen', () => clear(null, 'screen_locked'));
}

/** Carries out an agent's request to show or ask something on the screen. */
export async function screenUiCommand(request: ToolRequest): Promise<StageOutcome> {
  const { agent } = request;
  if (!agent?.id) return { error: 'os_screen_ui: no agent.' };
  if (agent.os_access === 'off') return { error: 'This agent may not use this computer.' };
  if (!getPermissions().screenUi)
    return {
      error:
        'The user turned off on-screen hints from agents on this device. Continue without them; do not retry.',
    };
  if (hiddenFor.has(agent.id))
    return {
      error:
        'hidden_by_user: the user hid your on-screen hints for this run. Continue without them; do not retry.',
    };
  const args: ToolArguments =
    typeof request.args === 'object' && request.args ? (request.args as ToolArguments) : {};

  const progress = progressOf(args);
  if (progress) {
    progressIds.set(agent.id, typeof args.id === 'string' ? args.id : 'progress');
    overlaySetProgress(agent.id, progress);
    return { result: { ok: true, shown_in: 'indicator at the top' } };
  }
  const progressId = progressIds.get(agent.id);
  const removesProgress = args.op === 'remove' && progressId !== undefined && args.id === progressId;
  if (args.op === 'clear' || removesProgress) dropProgress(agent.id);
  return removesProgress ? { result: { ok: true } } : tellStage(request, args);
}

function dropProgress(agentId: string): void {
  if (progressIds.delete(agentId)) overlaySetProgress(agentId, null);
}

function clear(agentId: string | null, reason: string): void {
  for (const id of agentId === null ? [...progressIds.keys()] : [agentId]) dropProgress(id);
  clearStage(agentId, reason);
}

/** Removes everything that agents show, as after a sign-out or when the person switches hints off. */
export function screenUiReset(): void {
  hiddenFor.clear();
  clear(null, 'reset');
}
