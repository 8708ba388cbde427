import { app, dialog } from 'electron';
import { type ApprovalExtra, describeApproval } from '../approval/describe';
import { type LostCard, requestRemoteApproval } from '../approval/remote';
import type { Host } from '../host';
import { IS_MAC, IS_WIN } from '../platform';
import { isScreenLocked } from '../policy/screen-lock';
import type { ToolArguments, ToolRequest } from '../requests';
import { surroundings } from '../setup';
import { lang, t } from '../texts';
import { toolLabel } from './tool-labels';

/** Nobody reads more than that in a dialog. */
export const DIALOG_MAX_CHARS = 20_000;

/** Up to 35 lines, the longer ones broken. */
const PAGE = /(?:[^\n]{1,70}\n?|\n){1,35}/gu;
const SETTLE_MS = 700;

interface ApprovalDecision {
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
  signal: AbortSignal,
): Promise<ApprovalDecision> {
  const card = describeApproval(request.tool, args, lang(), extra);
  let lost: LostCard | undefined;
  if (card.complete) {
    const tool = extra.paste ? 'os_run_command' : request.tool;
    const outcome = await requestRemoteApproval(request, timeoutMs, card.text, tool, signal);
    if (outcome.kind === 'decided') return decidedOnCard(outcome);
    if (outcome.kind === 'expired') return { ...refused, expired: true };
    lost = outcome.lost;
  }
  const { text } = describeApproval(request.tool, args, lang(), extra, false);
  if (isScreenLocked() || text.length > DIALOG_MAX_CHARS) {
    void lost?.settle(null);
    return refused;
  }
  const overtaken = new AbortController();
  const inDialog = askInDialog(
    request,
    extra.paste ? (extra.files ? 'os_run_command' : 'os_paste_terminal') : request.tool,
    text,
    timeoutMs,
    AbortSignal.any([signal, overtaken.signal]),
  );
  // The card may stand in the chat all the same: whatever the person answers first holds, and the other goes.
  const answer = await (lost ? Promise.race([inDialog, lost.decided]) : inDialog);
  if (typeof answer === 'object' && answer) {
    overtaken.abort();
    return decidedOnCard(answer);
  }
  void lost?.settle(answer);
  return answer ? { ok: true, decidedOn: 'mac', expired: false } : refused;
}

const decidedOnCard = ({ allow, decidedOn }: Awaited<LostCard['decided']>): ApprovalDecision => ({
  ok: allow,
  decidedOn,
  expired: false,
});

/** Null when nobody has answered. */
async function askInDialog(
  request: ToolRequest,
  label: string,
  text: string,
  timeoutMs: number,
  calledOff: AbortSignal,
): Promise<boolean | null> {
  const { host } = surroundings();
  const signal = AbortSignal.any([calledOff, AbortSignal.timeout(timeoutMs)]);
  const message = t('os.wants', {
    agent: request.agent?.name || t('os.someAgent'),
    action: toolLabel(label),
  });
  const autoDeny = t('os.autoDeny', { s: Math.round(timeoutMs / 1000) });
  const pages = pagesOf(text);
  for (const [at, page] of pages.entries()) {
    const isLast = at === pages.length - 1;
    const part = pages.length > 1 && t('os.part', { n: at + 1, of: pages.length });
    const goesOn = await confirmed(host, {
      type: 'warning',
      title: t(IS_WIN ? 'os.dialogTitleWin' : 'os.dialogTitle'),
      message,
      detail: [page.trimEnd(), [part, autoDeny].filter(Boolean).join(' ')].join('\n\n').trim(),
      buttons: [t('os.deny'), t(isLast ? 'os.allow' : 'os.readOn')],
      defaultId: 0,
      cancelId: 0,
      noLink: true,
      signal,
    });
    if (!goesOn) return signal.aborted ? null : false;
  }
  return true;
}

/** A press that comes too soon was meant for what stood there before: the question comes again. */
async function confirmed(host: Host, options: Electron.MessageBoxOptions): Promise<boolean> {
  while (!options.signal?.aborted) {
    // Never one of the small windows; and a box without a parent would block the whole application on macOS.
    const parent = host.revealBolm();
    // It has to be seen while the application lies behind others.
    if (IS_MAC) app.focus({ steal: true });
    const shownAt = Date.now();
    const { response } = await dialog.showMessageBox(parent, options);
    if (response !== 1) return false;
    if (Date.now() - shownAt >= SETTLE_MS) return true;
  }
  return false;
}

/** As much as a dialog shows on a small screen; what lies below its edge would be allowed unseen. */
const pagesOf = (text: string): string[] => text.match(PAGE) ?? [''];
