import { app, dialog } from 'electron';
import { type ApprovalExtra, describeApproval, describeLong } from '../approval/describe';
import { type LostCard, requestRemoteApproval } from '../approval/remote';
import type { Host } from '../host';
import { IS_MAC, IS_WIN } from '../platform';
import { isScreenLocked, whileUnlocked } from '../policy/screen-lock';
import type { Tool } from '../policy/tools';
import type { ToolArguments, ToolRequest } from '../requests';
import { dependencies } from '../setup';
import { lang, t } from '../texts';
import { toolLabel } from './tool-labels';

/** Maximum length of a question to the person. A longer one is refused unasked, since nobody would read it all. */
const MAX_CHARS = 20_000;

/** The part of a text that fits in a system dialog on a small screen: 35 lines of up to 70 characters. */
const PAGE = /^(?:[^\n]{1,70}\n?|\n){1,35}/u;
/** The width of such a line on macOS. With its short default lines, the buttons could be off the screen. */
const TEXT_WIDTH = 440;
/** A word that would be cut off in a system dialog of Windows. */
const CUT_WORD = /\S{51}/;
const SETTLE_MS = 700;

export interface ApprovalDecision {
  ok: boolean;
  decidedOn: string | null;
  expired: boolean;
  /** False if nobody answered the question. */
  answered: boolean;
}

const refused: ApprovalDecision = { ok: false, decidedOn: null, expired: false, answered: false };

/**
 * Asks the person on a card in the chat, which reaches all of their devices. If the text is private, doesn't fit on a
 * card or can't be sent, it is shown in a dialog, or in the main window if it is long. A request that nobody could read
 * is refused.
 */
export async function requestApproval(
  request: ToolRequest,
  args: ToolArguments,
  extra: ApprovalExtra,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<ApprovalDecision> {
  // Unknown tools are refused earlier.
  const asked = request.tool as Tool;
  const card = describeApproval(asked, args, lang(), extra);
  let lost: LostCard | undefined;
  if (card.complete && !extra.paste?.private) {
    const tool = extra.paste ? 'os_run_command' : request.tool;
    const outcome = await requestRemoteApproval(request, timeoutMs, card.text, tool, signal);
    if (outcome.kind === 'decided') return decidedOnCard(outcome);
    if (outcome.kind === 'expired') return { ...refused, expired: true };
    lost = outcome.lost;
  }
  const { text } = describeApproval(asked, args, lang(), extra, false);
  if (isScreenLocked() || text.length > MAX_CHARS) {
    void lost?.settle(null);
    return refused;
  }
  const answeredOnCard = new AbortController();
  const ends = [signal, answeredOnCard.signal, whileUnlocked(), AbortSignal.timeout(timeoutMs)];
  const label = extra.paste ? (extra.files ? 'os_run_command' : 'os_paste_terminal') : request.tool;
  const title = t('os.wants', {
    agent: request.agent?.name || t('os.someAgent'),
    action: toolLabel(label),
  });
  const isLong = text.length > (PAGE.exec(text)?.[0].length ?? 0);
  const inDialog =
    isLong || (IS_WIN && CUT_WORD.test(text))
      ? dependencies().host.askInMain(
          { title, expiresAt: Date.now() + timeoutMs, ...describeLong(asked, args, lang(), extra) },
          AbortSignal.any(ends),
        )
      : askInDialog(title, text, timeoutMs, AbortSignal.any(ends));
  // If only the service's response got lost, the card is in the chat too. The person's first answer counts, and
  // closes the other question.
  const answer = await (lost ? Promise.race([inDialog, lost.decided]) : inDialog);
  if (typeof answer === 'object' && answer) {
    answeredOnCard.abort();
    return decidedOnCard(answer);
  }
  void lost?.settle(answer);
  return answer
    ? { ok: true, decidedOn: 'mac', expired: false, answered: true }
    : { ...refused, answered: answer === false };
}

const decidedOnCard = ({ allow, decidedOn }: Awaited<LostCard['decided']>): ApprovalDecision => ({
  ok: allow,
  decidedOn,
  expired: false,
  answered: true,
});

/** Asks in a system dialog. Returns null if nobody answered. */
async function askInDialog(
  message: string,
  text: string,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<boolean | null> {
  const allowed = await confirmed(dependencies().host, {
    type: 'warning',
    title: t(IS_WIN ? 'os.dialogTitleWin' : 'os.dialogTitle'),
    message,
    detail: `${text.trimEnd()}\n\n${t('os.autoDeny', { s: Math.round(timeoutMs / 1000) })}`.trim(),
    buttons: [t('os.deny'), t('os.allow')],
    defaultId: 0,
    cancelId: 0,
    noLink: true,
    textWidth: TEXT_WIDTH,
    signal,
  });
  return allowed || !signal.aborted ? allowed : null;
}

/** Asks again if the person clicked "Allow" too soon: that click was meant for whatever the dialog covered. */
async function confirmed(host: Host, options: Electron.MessageBoxOptions): Promise<boolean> {
  while (!options.signal?.aborted) {
    // The parent can't be a small floating window. Without one, the dialog would block the whole application on macOS.
    const parent = host.revealBolm();
    // Bring the application to the front, or the dialog could stay unseen behind other apps.
    if (IS_MAC) app.focus({ steal: true });
    const shownAt = Date.now();
    const { response } = await dialog.showMessageBox(parent, options);
    if (response !== 1) return false;
    if (Date.now() - shownAt >= SETTLE_MS) return true;
  }
  return false;
}
