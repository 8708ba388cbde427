import { stat } from 'node:fs/promises';
import type { ApprovalExtra } from '../approval/describe';
import { asText } from '../approval/visible';
import type { ScreenSnapshot } from '../desktop/snapshot';
import { commandSensitiveReason, MAX_COMMAND } from '../guards/command-guard';
import { guardContext, isReadAllowedPlace, pathBlock } from '../guards/guard-path';
import { isPasteCombo, keyboardBlockReason, typesText } from '../guards/input-guard';
import { protectedInside, type ResolvedPath, resolvePath } from '../guards/path-guard';
import { isNetworkPath, namesStream } from '../guards/real-path';
import { mayRunLater } from '../guards/runnable';
import { rulesOf } from '../guards/system-rules';
import { ownPids } from '../own-pids';
import { IS_WIN } from '../platform';
import { isReadTool, type Tool } from '../policy/tools';
import { asRefusal, blocked, noFile, Refusal } from '../refusal';
import type { ToolArguments } from '../requests';
import { desktopTools } from '../tools/all-tools';
import { textCopiedByAgent } from '../tools/clipboard';
import { readFile } from '../tools/files';
import { look } from './front-app';
import { isKeyWithoutPaste, isTyping, mayEnterText, nameOrTerminal, terminalFor } from './terminal-target';

/** The service accepts no larger attachments. */
const UPLOAD_MAX_BYTES = 20 * 1024 * 1024;

const TYPED = new Refusal(
  'Text kommt nur mit os_type ins Terminal, wo er als Befehl geprüft wird.',
  'Text gets into a terminal only as a whole, where it is judged as a command.',
  'Text kommt nur als Ganzes ins Terminal, wo er als Befehl geprüft wird.',
);

const STREAM = new Refusal(
  'Pfade zu Datenströmen (datei.exe:Name) sind nicht erlaubt.',
  "Paths to a file's streams aren't allowed.",
);

const NAMES_PARENT = /(?:^|[\\/])\.\.(?:[\\/]|$)/;

/** Where a pasted text may run, in German and English. */
const PLACES = {
  terminal: ['ins Terminal', 'the terminal'],
  files: ['in den Dateimanager', 'the file manager'],
  start: ['ins Startmenü', 'the Start menu'],
};

/** Doesn't name the protected place, because agents mustn't learn what the person has copied. */
const UNNAMED = new Refusal('Befehl nennt einen geschützten Ort', 'the command names a protected place');

/** The guards' findings about a request, before anyone decides on it. */
export interface Preparation {
  /** Details for the question to the person. */
  extra: ApprovalExtra;
  /** Why the request can't be carried out. */
  fail?: Refusal;
  /** Why a guard refuses the request, whatever the person allows. */
  block?: Refusal;
  /** The path's real target. If the path leads elsewhere when the tool runs, the tool does nothing. */
  approvedReal?: string;
  readAllowed?: boolean;
  /** The input would run as a shell command. */
  asShell?: boolean;
  /** Set if the input reaches a terminal, or a file manager that may run it. */
  forTerminal?: boolean;
  /** The text that the input may paste. If the clipboard has changed when the input happens, it is refused. */
  clipboard?: string;
  /** The snapshot that was taken for this. */
  screen?: ScreenSnapshot;
}

type Prepare = (args: ToolArguments, tool: Tool) => Preparation | Promise<Preparation>;

/** For each tool, the function that checks its path or command, or the app that receives its input. */
const PREPARE: Record<Tool, Prepare> = {
  os_screenshot: judgeNothing,
  os_window_list: judgeNothing,
  os_get_focused_window: judgeNothing,
  os_scan_elements: judgeNothing,
  os_system_info: judgeNothing,
  os_mouse_move: judgeNothing,
  os_mouse_click: prepareInput,
  os_click: prepareInput,
  os_scroll: judgeNothing,
  os_type: prepareInput,
  os_keyboard_type: prepareInput,
  os_keyboard_press: prepareInput,
  os_launch_app: judgeNothing,
  os_window_focus: judgeNothing,
  os_clipboard_read: judgeNothing,
  os_clipboard_write: judgeNothing,
  os_list_files: preparePath,
  os_read_file: preparePath,
  os_write_file: preparePath,
  os_delete_file: preparePath,
  os_upload_file: preparePath,
  os_run_command: prepareCommand,
};

export const prepare = async (tool: Tool, args: ToolArguments): Promise<Preparation> =>
  PREPARE[tool](args, tool);

function judgeNothing(): Preparation {
  return { extra: {} };
}

async function prepareInput(args: ToolArguments, tool: Tool): Promise<Preparation> {
  // If the screen is unreadable, the input tools refuse to act.
  const screen = (await mayEnterText(tool)) ? await look() : null;
  if (!screen) return { extra: {} };
  const isKey = tool === 'os_keyboard_press';
  const isClick = !isKey && !isTyping(tool);
  const reason = isClick ? null : keyboardBlockReason(screen, ownPids());
  if (reason) return { extra: {}, fail: blocked(reason) };
  const target = await terminalFor(tool, args, screen);
  if (!target) {
    // Any click may be one on "Paste", but is checked only for text that an agent has copied.
    if (isClick) return { extra: {}, clipboard: textCopiedByAgent(), screen };
    const clipboard = isKey && isPasteCombo(args.keys) ? await desktopTools.readClipboard() : undefined;
    const copied = clipboard === textCopiedByAgent() ? clipboard : undefined;
    return { extra: { app: nameOrTerminal(screen.front!), copied }, clipboard, screen };
  }
  const { app, files } = target;
  if (isTyping(tool))
    return { extra: { terminal: app, files }, forTerminal: true, screen, ...judgeCommand(args.text) };
  if (isKey && typesText(args.keys)) return { extra: {}, fail: TYPED };
  if (isKeyWithoutPaste(tool, args)) return { extra: { app }, forTerminal: true, screen };
  // A key press in a terminal may paste text that the person copied, so read the clipboard. In all other cases, it
  // holds text copied by an agent.
  const text = isKey && !files ? await desktopTools.readClipboard() : textCopiedByAgent();
  const isPrivate = text !== textCopiedByAgent();
  const { fail, block: found } = judgeCommand(text);
  const block = found && isPrivate ? UNNAMED : found;
  const [inGerman, inEnglish] = PLACES[files ?? 'terminal'];
  return {
    extra: { paste: { app, text, private: isPrivate }, files },
    forTerminal: true,
    clipboard: text,
    screen,
    asShell: true,
    fail: fail && new Refusal(`In der Zwischenablage: ${fail.message}`, `In the clipboard: ${fail.english}`),
    block:
      block &&
      new Refusal(
        `Das käme aus der Zwischenablage ${inGerman}: ${block.message}`,
        `pasting this into ${inEnglish}: ${block.english}`,
      ),
  };
}

function judgeCommand(command: unknown, folder?: string): Pick<Preparation, 'fail' | 'block'> {
  if (typeof command === 'string' && command.length > MAX_COMMAND)
    return {
      fail: new Refusal(
        `Zu lang, um es als Befehl zu prüfen: höchstens ${MAX_COMMAND} Zeichen.`,
        `Too long for a command: at most ${MAX_COMMAND} characters.`,
      ),
    };
  return { block: commandSensitiveReason(command, folder, guardContext()) ?? undefined };
}

/** Returns where the first changed line begins. Line endings don't count: agents write "\n" on Windows too. */
async function firstChange(real: string, content: string): Promise<number> {
  // Don't contact another computer before the person has allowed it.
  if (isNetworkPath(real)) return 0;
  const before = await readFile(real, real).then(
    (file) => file.content.split(/\r?\n/),
    () => [],
  );
  let start = 0;
  for (const [at, line] of content.split('\n').entries()) {
    if (line.replace(/\r$/, '') !== before[at]) return start < content.length ? start : 0;
    start += line.length + 1;
  }
  return 0;
}

async function preparePath(args: ToolArguments, tool: Tool): Promise<Preparation> {
  const { path } = args;
  const judged = judge(path);
  if (!('resolved' in judged)) return judged;
  const { extra, resolved } = judged;
  const approvedReal = resolved.real;
  if (tool === 'os_write_file' && mayRunLater(approvedReal, args.content)) {
    const changedFrom = await firstChange(approvedReal, asText(args.content));
    return { extra: { ...extra, changedFrom }, approvedReal, readAllowed: false };
  }
  if (tool === 'os_delete_file') {
    const block = protectedInside(approvedReal, guardContext()) ?? undefined;
    return { extra, approvedReal, block, readAllowed: false };
  }
  if (tool !== 'os_upload_file') {
    return { extra, approvedReal, readAllowed: isReadTool(tool) && isReadAllowedPlace(resolved) };
  }
  // Don't contact another computer before the person has allowed it. The upload itself checks the size again.
  if (isNetworkPath(approvedReal)) return { extra, approvedReal, readAllowed: false };
  const file = await stat(approvedReal).catch(() => null);
  if (!file)
    return { extra, fail: new Refusal(`${approvedReal} gibt es nicht.`, `${approvedReal} doesn't exist.`) };
  if (!file.isFile()) return { extra, fail: noFile(approvedReal) };
  if (file.size > UPLOAD_MAX_BYTES)
    return {
      extra,
      fail: new Refusal(
        `${approvedReal} ist größer als 20 MB -- zu groß für die Werkstatt.`,
        `${approvedReal} is larger than 20 MB.`,
      ),
    };
  return { extra: { ...extra, size: file.size }, approvedReal, readAllowed: false };
}

function prepareCommand({ command, cwd }: ToolArguments): Preparation {
  // Otherwise the person would see this folder, but the command would run in the home folder.
  if (cwd && typeof cwd !== 'string')
    return {
      extra: {},
      fail: new Refusal('cwd: Pfad eines Ordners erwartet', 'cwd: the path of a folder is expected'),
    };
  if (!cwd) return { extra: {}, ...judgeCommand(command) };
  const judged = judge(cwd);
  if (!('resolved' in judged)) return judged;
  const { real } = judged.resolved;
  return { extra: judged.extra, approvedReal: real, ...judgeCommand(command, real) };
}

function judge(path: unknown): Preparation | { extra: ApprovalExtra; resolved: ResolvedPath } {
  let resolved: ResolvedPath;
  try {
    resolved = resolvePath(path, guardContext());
  } catch (error) {
    return { extra: {}, fail: asRefusal(error) };
  }
  const block = pathBlock(resolved);
  if (block) return { extra: {}, block };
  const { lexical, real } = resolved;
  if (IS_WIN && namesStream(lexical)) return { extra: {}, fail: STREAM };
  // Without the real target, nobody could tell where a relative path or one with ".." leads.
  const given = String(path);
  const isAbsolute = /^~[\\/]/.test(given) || rulesOf(guardContext()).paths.isAbsolute(given);
  const isPlain = isAbsolute && !NAMES_PARENT.test(given);
  return { extra: isPlain && real === lexical ? {} : { realPath: real }, resolved };
}
