import type { SnapshotApp } from '../desktop/snapshot';
import { isPasteCombo, isTerminal, terminalAt } from '../guards/input-guard';
import { ownPids } from '../own-pids';
import { PLATFORM } from '../platform';
import type { ToolArguments } from '../requests';
import { desktopTools } from '../tools/all-tools';
import { numberOf, textOf } from '../values';

export const isTyping = (tool: string) => tool === 'os_type' || tool === 'os_keyboard_type';

/** The terminal that this input would reach, by name, or null: what goes there may run as a command. */
export async function terminalFor(tool: string, args: ToolArguments): Promise<string | null> {
  const isClick = tool === 'os_mouse_click' || tool === 'os_click';
  const isPaste = tool === 'os_keyboard_press' && isPasteCombo(args.keys, PLATFORM);
  if (!isClick && !isPaste && !isTyping(tool)) return null;

  // This app comes to the front before one of its controls is clicked.
  const named = tool === 'os_click' ? textOf(args.app).replace(/\.app$/i, '') : '';
  if (isTerminal({ pid: 0, name: named, bundle: named }, PLATFORM)) return named;

  // The input tools refuse an unreadable screen.
  const snapshot = await desktopTools.screenSnapshot().catch(() => null);
  if (!snapshot) return null;
  if (tool !== 'os_mouse_click') return isTerminal(snapshot.front, PLATFORM) ? nameOf(snapshot.front) : null;
  const own = ownPids();
  // What the application itself shows there makes room, or the click is refused.
  const passThrough = ({ pid }: SnapshotApp) => own.has(pid);
  const [x, y] = [args.x, args.y].map((value) => Math.round(numberOf(value)));
  const terminal = terminalAt(snapshot, x ?? 0, y ?? 0, { passThrough });
  return terminal && nameOf(terminal);
}

const nameOf = (app: SnapshotApp | null): string => app?.name || app?.bundle || 'Terminal';
