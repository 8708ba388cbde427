import type { ScreenSnapshot, SnapshotApp } from '../desktop/snapshot';
import { isLocalPlace } from '../guards/guard-path';
import {
  fileMenuAt,
  hasPastingTerminal,
  isFileManager,
  isPasteCombo,
  isStartMenu,
  isTerminal,
  openFileMenu,
  terminalAt,
} from '../guards/input-guard';
import { ownPids } from '../own-pids';
import { IS_WIN, PLATFORM } from '../platform';
import type { ToolArguments } from '../requests';
import { desktopTools } from '../tools/all-tools';
import { textCopiedByAgent } from '../tools/clipboard';
import { textOf } from '../values';
import { positionOf } from './front-app';

export const isTyping = (tool: string) => tool === 'os_type' || tool === 'os_keyboard_type';

/** Whether the tool presses keys other than the shortcut for pasting. */
export const isKeyWithoutPaste = (tool: string, { keys }: ToolArguments) =>
  tool === 'os_keyboard_press' && !isPasteCombo(keys, PLATFORM);

interface Target {
  app: string;
  /** Set for the file manager and the Start menu, which may run text that isn't a path. */
  files?: 'files' | 'start';
}

/**
 * Whether the tool may bring text into an app. A click on a menu can paste, but that is checked only for text that an
 * agent has copied, not for the person's.
 */
export const mayEnterText = async (tool: string): Promise<boolean> =>
  tool === 'os_mouse_click' || tool === 'os_click'
    ? holdsAgentsText()
    : tool === 'os_keyboard_press' || isTyping(tool);

/** Returns the terminal or file manager that this input would reach, where it may run as a command, or null. */
export async function terminalFor(
  tool: string,
  args: ToolArguments,
  screen: ScreenSnapshot,
): Promise<Target | null> {
  // The tool brings the named app to the front before it clicks one of its controls.
  const named = tool === 'os_click' ? textOf(args.app).replace(/\.app$/i, '') : '';
  if (isTerminal({ pid: 0, name: named, bundle: named }, PLATFORM)) return { app: named };

  const [terminal, files] = tool === 'os_mouse_click' ? reachedBy(args, screen) : inFront(tool, args, screen);
  if (terminal) return { app: nameOrTerminal(terminal) };
  if (isKeyWithoutPaste(tool, args)) return null;
  if (!files || !(await mayRun(tool, args))) return null;
  return { app: nameOrTerminal(files), files: isStartMenu(files) ? 'start' : 'files' };
}

type Reached = [terminal: SnapshotApp | null, files: SnapshotApp | null];

function reachedBy(args: ToolArguments, snapshot: ScreenSnapshot): Reached {
  const own = ownPids();
  // Ignore this application's own windows: they move out of the way, or the click is refused later.
  const passThrough = ({ pid }: SnapshotApp) => own.has(pid);
  const position = positionOf(args);
  const button = args.button === 'right' ? 'right' : 'left';
  return [
    terminalAt(snapshot, ...position, { passThrough, button }),
    fileMenuAt(snapshot, ...position, { passThrough }),
  ];
}

function inFront(tool: string, { button }: ToolArguments, snapshot: ScreenSnapshot): Reached {
  const { front } = snapshot;
  const files = isFileManager(front, PLATFORM) || isStartMenu(front) ? front : null;
  const pastes = tool === 'os_click' && button === 'right' && hasPastingTerminal(front, PLATFORM);
  return [
    isTerminal(front, PLATFORM) || pastes ? front : null,
    // The control is located only when it is clicked, so any open menu of the file manager counts.
    tool === 'os_click' ? openFileMenu(snapshot) : files,
  ];
}

/** Whether the file manager could run this input. False for paths, and for text that the person has copied. */
async function mayRun(tool: string, { text }: ToolArguments): Promise<boolean> {
  // Only the file manager of Windows can run typed text. On macOS, this is like typing into any other app.
  if (isTyping(tool)) return IS_WIN && typeof text === 'string' && !isLocalPlace(text);
  return (await holdsAgentsText()) && !isLocalPlace(textCopiedByAgent());
}

/** Whether the clipboard still holds text that an agent has copied. If there is none, the clipboard isn't even read. */
const holdsAgentsText = async (): Promise<boolean> =>
  textCopiedByAgent() !== '' && (await desktopTools.readClipboard()) === textCopiedByAgent();

export const nameOrTerminal = (app: SnapshotApp): string => app.name || app.bundle || 'Terminal';
