import { stat } from 'node:fs/promises';
import type { ApprovalExtra } from '../approval/describe';
import { commandSensitiveReason } from '../guards/command-guard';
import { guardContext, guardPath, isReadAllowedPlace } from '../guards/guard-path';
import { isPasteCombo, isTerminal } from '../guards/input-guard';
import { protectedInside } from '../guards/path-guard';
import { isNetworkPath } from '../guards/real-path';
import { PLATFORM } from '../platform';
import { isPathTool, isReadTool } from '../policy/tools';
import type { ToolArguments } from '../requests';
import { desktopTools } from '../tools/all-tools';
import { terminalInFront } from './front-app';

/** The service takes no larger attachment. */
const UPLOAD_MAX_BYTES = 20 * 1024 * 1024;

/** What a request really comes down to, found out before anyone decides on it. */
export interface Preparation {
  /** Shown to the person. */
  extra: ApprovalExtra;
  /** It can't be done. */
  fail?: string;
  /** A guard refuses, whatever the person allows. */
  block?: string;
  /** Where the path leads now; the tool acts only while that stays so. */
  approvedReal?: string;
  readAllowed?: boolean;
  /** Runs as a shell command. */
  asShell?: boolean;
}

const goesToTerminal = (tool: string, args: ToolArguments): boolean =>
  isTyping(tool) || isClick(tool) || isPaste(tool, args);

/** Whether a terminal in front changes nothing about how the request was judged. */
export const isTerminalKnown = (
  tool: string,
  args: ToolArguments,
  { extra, asShell }: Preparation,
): boolean => Boolean(extra.terminal || asShell) || !goesToTerminal(tool, args);

const isTyping = (tool: string) => tool === 'os_type' || tool === 'os_keyboard_type';
const isClick = (tool: string) => tool === 'os_mouse_click' || tool === 'os_click';
const isPaste = (tool: string, { keys }: ToolArguments) =>
  tool === 'os_keyboard_press' && isPasteCombo(keys, PLATFORM);

export async function prepare(tool: string, args: ToolArguments): Promise<Preparation> {
  if (isPathTool(tool)) return preparePath(tool, args.path);
  if (tool === 'os_run_command') return prepareCommand(args);
  if (!goesToTerminal(tool, args)) return { extra: {} };

  const terminal = await terminalInFront();
  if (isClick(tool)) {
    // A click can choose "Paste" or press a button that runs what stands there.
    const named = typeof args.app === 'string' ? args.app : null;
    const opens = isTerminal({ pid: 0, name: named, bundle: named }, PLATFORM);
    return { extra: {}, asShell: terminal !== null || (named !== null && opens) };
  }
  if (terminal === null) return { extra: {} };
  if (isTyping(tool)) return { extra: { terminal }, block: commandBlock(args.text) };
  const text = await desktopTools.readClipboard();
  return { extra: { paste: { app: terminal, text } }, block: commandBlock(text), asShell: true };
}

const commandBlock = (command: unknown, folder?: string): string | undefined =>
  commandSensitiveReason(command, folder, guardContext()) ?? undefined;

async function preparePath(tool: string, path: unknown): Promise<Preparation> {
  const judged = judge(path);
  if ('block' in judged) return judged;
  const approvedReal = judged.real;
  const { extra } = judged;
  if (tool === 'os_delete_file') {
    const block = protectedInside(approvedReal, guardContext()) ?? undefined;
    return { extra, approvedReal, block, readAllowed: false };
  }
  if (tool !== 'os_upload_file') {
    return { extra, approvedReal, readAllowed: isReadTool(tool) && isReadAllowedPlace(path) };
  }
  // Only the upload itself, once allowed, goes there; it looks at the size again.
  if (isNetworkPath(approvedReal)) return { extra, approvedReal, readAllowed: false };
  const file = await stat(approvedReal).catch(() => null);
  if (!file) return { extra, fail: `${approvedReal} gibt es nicht.` };
  if (!file.isFile()) return { extra, fail: `${approvedReal} ist keine Datei.` };
  if (file.size > UPLOAD_MAX_BYTES)
    return { extra, fail: `${approvedReal} ist größer als 20 MB -- zu groß für die Werkstatt.` };
  return { extra: { ...extra, size: file.size }, approvedReal, readAllowed: false };
}

function prepareCommand({ command, cwd }: ToolArguments): Preparation {
  // It would be shown, and the command run in the home folder.
  if (cwd && typeof cwd !== 'string') return { extra: {}, fail: 'cwd: Pfad eines Ordners erwartet' };
  if (!cwd) return { extra: {}, block: commandBlock(command) };
  const judged = judge(cwd);
  if ('block' in judged) return judged;
  return { extra: judged.extra, approvedReal: judged.real, block: commandBlock(command, judged.real) };
}

function judge(
  path: unknown,
): { extra: ApprovalExtra; block: string } | { extra: ApprovalExtra; real: string } {
  try {
    const { lexical, real } = guardPath(path);
    return { extra: real === lexical ? {} : { realPath: real }, real };
  } catch (error) {
    return { extra: {}, block: (error as Error).message };
  }
}
