import type { AgentProgress } from '@shared/capsule/step';
import type { StageRect } from '@shared/ipc/kinds/stage';
import type { Display } from 'electron';
import type { ToolArguments } from '../requests';

const REPLY_MS = 5000;
/** How long before the agent's own deadline a command ends. */
const EARLIER_MS = 1000;
const SHORTEST_MS = 1000;
/** How long an agent waits if its request names no deadline. */
const PATIENCE_MS = 120_000;

const shows = ({ op }: ToolArguments): boolean => op !== 'remove' && op !== 'clear';

export const isQuestion = (args: ToolArguments): boolean => shows(args) && args.kind === 'ask';

const finite = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;

const within = (value: number, least: number, most: number): number => Math.min(Math.max(value, least), most);

/** Returns how long the page may take to reply. A question ends by itself before that. */
export function replyTimeoutMs(args: ToolArguments, deadline: number | null, now: number): number {
  const asking = isQuestion(args) ? within(finite(args.ttl) ?? 60, 1, 90) * 1000 : 0;
  return Math.min(asking + REPLY_MS, patienceMs(deadline, now));
}

/** Returns how long the agent waits at most, even if an approval hides its question for a while. */
export const patienceMs = (deadline: number | null, now: number): number =>
  deadline === null ? PATIENCE_MS : Math.max(SHORTEST_MS, deadline - now - EARLIER_MS);

/** Returns the progress to show in the capsule, or null if the command is about something else. */
export function progressOf(args: ToolArguments): AgentProgress | null {
  if (!shows(args) || args.kind !== 'progress') return null;
  const value = finite(args.value);
  const label = typeof args.label === 'string' ? args.label.trim().slice(0, 60) : '';
  return { value: value === null ? null : within(value, 0, 1), ...(label && { label }) };
}

/** Returns the strips of a display that the system uses for its menu bar, Dock or taskbar. */
export function reservedAreas({ bounds, workArea }: Pick<Display, 'bounds' | 'workArea'>): StageRect[] {
  const { width: w, height: h } = bounds;
  const top = workArea.y - bounds.y;
  const left = workArea.x - bounds.x;
  const bottom = h - top - workArea.height;
  const right = w - left - workArea.width;
  return [
    { x: 0, y: 0, w, h: top },
    { x: 0, y: h - bottom, w, h: bottom },
    { x: 0, y: 0, w: left, h },
    { x: w - right, y: 0, w: right, h },
  ].filter((strip) => strip.w > 0 && strip.h > 0);
}
