import type { ScreenSnapshot, SnapshotApp } from '../desktop/snapshot';
import { isLocalPlace } from '../guards/guard-path';
import {
  fileMenuAt,
  isFileManager,
  isPasteCombo,
  isTerminal,
  openFileMenu,
  terminalAt,
} from '../guards/input-guard';
import { ownPids } from '../own-pids';
import { IS_WIN, PLATFORM } from '../platform';
import type { ToolArguments } from '../requests';
import { desktopTools } from '../tools/all-tools';
import { agentsText } from '../tools/clipboard';
import { numberOf, textOf } from '../values';

export const isTyping = (tool: string) => tool === 'os_type' || tool === 'os_keyboard_type';

/** Keys that paste nothing. */
export const isMereKey = (tool: string, { keys }: ToolArguments) =>
  tool === 'os_keyboard_press' && !isPasteCombo(keys, PLATFORM);

interface Target {
  app: string;
  /** It is the file manager, which may run what is no path. */
  files?: true;
}

/** Where this input would go, or null: what a terminal gets may run as a command. */
export async function terminalFor(tool: string, args: ToolArguments): Promise<Target | null> {
  const isClick = tool === 'os_mouse_click' || tool === 'os_click';
  if (!isClick && tool !== 'os_keyboard_press' && !isTyping(tool)) return null;
  // Its menu can paste as well as keys can, but what the person has copied is nobody's business.
  if (isClick && !(await holdsAgentsText())) return null;

  // This app comes to the front before one of its controls is clicked.
  const named = tool === 'os_click' ? textOf(args.app).replace(/\.app$/i, '') : '';
  if (isTerminal({ pid: 0, name: named, bundle: named }, PLATFORM)) return { app: named };

  // The input tools refuse an unreadable screen.
  const snapshot = await desktopTools.screenSnapshot().catch(() => null);
  if (!snapshot) return null;
  const [terminal, files] = tool === 'os_mouse_click' ? reachedBy(args, snapshot) : inFront(tool, snapshot);
  if (terminal) return { app: nameOf(terminal) };
  if (isMereKey(tool, args)) return null;
  return files && (await mayRun(tool, args)) ? { app: nameOf(files), files: true } : null;
}

type Reached = [terminal: SnapshotApp | null, files: SnapshotApp | null];

function reachedBy(args: ToolArguments, snapshot: ScreenSnapshot): Reached {
  const own = ownPids();
  // What the application itself shows there makes room, or the click is refused.
  const passThrough = ({ pid }: SnapshotApp) => own.has(pid);
  const [x = 0, y = 0] = [args.x, args.y].map((value) => Math.round(numberOf(value)));
  return [terminalAt(snapshot, x, y, { passThrough }), fileMenuAt(snapshot, x, y, { passThrough })];
}

function inFront(tool: string, snapshot: ScreenSnapshot): Reached {
  const { front } = snapshot;
  const files = isFileManager(front, PLATFORM) ? front : null;
  // Where the control lies is found out by the click itself.
  return [isTerminal(front, PLATFORM) ? front : null, tool === 'os_click' ? openFileMenu(snapshot) : files];
}

/** A path only opens there, and what the person has copied is not what an agent wants to run. */
async function mayRun(tool: string, { text }: ToolArguments): Promise<boolean> {
  // Whoever allows typing sees how it begins; only Windows would run the rest.
  if (isTyping(tool)) return IS_WIN && typeof text === 'string' && !isLocalPlace(text);
  return (await holdsAgentsText()) && !isLocalPlace(agentsText());
}

/** Whether the clipboard holds what an agent has put there. Without such a text nobody looks into the person's. */
const holdsAgentsText = async (): Promise<boolean> =>
  agentsText() !== '' && (await desktopTools.readClipboard()) === agentsText();

const nameOf = (app: SnapshotApp): string => app.name || app.bundle || 'Terminal';
