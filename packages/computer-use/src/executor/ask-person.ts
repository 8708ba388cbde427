import { app, dialog } from 'electron';
import { type ApprovalExtra, describeApproval } from '../approval/describe';
import { requestRemoteApproval } from '../approval/remote';
import { IS_MAC, IS_WIN } from '../platform';
import { isScreenLocked } from '../policy/screen-lock';
import type { ToolArguments, ToolRequest } from '../requests';
import { surroundings } from '../setup';
import { t } from '../texts';
import { toolLabel } from './tool-labels';

/** Nobody reads more than that in a dialog. */
const DIALOG_MAX_CHARS = 20_000;

export interface ApprovalDecision {
  ok: boolean;
  decidedOn: string | null;
  expired: boolean;
}

const refused: ApprovalDecision = { ok: false, decidedOn: null, expired: false };

/**
 * Asks on a card in the chat, which reaches all of the person's devices. What doesn't fit there whole, or can't be
 * sent, is shown whole in a dialog; what nobody could read is refused.
 */
export async function requestApproval(
  request: ToolRequest,
  args: ToolArguments,
  extra: ApprovalExtra,
  timeoutMs: number,
): Promise<ApprovalDecision> {
  const lang = surroundings().isEnglish() ? 'en' : 'de';
  const card = describeApproval(request.tool, args, lang, extra);
  if (card.complete) {
    const tool = extra.paste ? 'os_run_command' : request.tool;
    const outcome = await requestRemoteApproval(request, timeoutMs, card.text, tool);
    if (outcome.kind === 'decided')
      return { ok: outcome.allow, decidedOn: outcome.decidedOn, expired: false };
    if (outcome.kind === 'expired') return { ...refused, expired: true };
  }
  const { text } = describeApproval(request.tool, args, lang, extra, false);
  if (isScreenLocked() || text.length > DIALOG_MAX_CHARS) return refused;
  const allowed = await askInDialog(
    request,
    extra.paste ? 'os_paste_terminal' : request.tool,
    text,
    timeoutMs,
  );
  return allowed ? { ok: true, decidedOn: 'mac', expired: false } : refused;
}

async function askInDialog(
  request: ToolRequest,
  label: string,
  text: string,
  timeoutMs: number,
): Promise<boolean> {
  const { host, isEnglish } = surroundings();
  const seconds = Math.round(timeoutMs / 1000);
  const options: Electron.MessageBoxOptions = {
    type: 'warning',
    title: t(IS_WIN ? 'os.dialogTitleWin' : 'os.dialogTitle'),
    message: t('os.wants', {
      agent: request.agent?.name || t('os.someAgent'),
      action: toolLabel(label, isEnglish()),
    }),
    detail: `${text}\n\n${t('os.autoDeny', { s: seconds })}`.trim(),
    buttons: [t('os.deny'), t('os.allow')],
    defaultId: 0,
    cancelId: 0,
    noLink: true,
    signal: AbortSignal.timeout(timeoutMs),
  };
  // Never one of the small windows; and a box without a parent would block the whole application on macOS.
  const parent = host.revealBolm();
  // It has to be seen while the application lies behind others.
  if (IS_MAC) app.focus({ steal: true });
  const { response } = await dialog.showMessageBox(parent, options);
  return response === 1;
}
