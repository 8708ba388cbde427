import { app } from 'electron';
import {
  isTerminal,
  isTerminalAt,
  keyboardBlockReason,
  pointerBlockReason,
  TERMINAL_APPEARED,
  TERMINAL_BEHIND,
} from '../guards/input-guard';
import { islandDodge } from '../island';
import { overlayDodge } from '../overlay';
import { screenUiDodge, screenUiPassThrough } from '../screen-ui';
import { surroundings } from '../setup';
import { numberOf } from '../values';
import type { ScreenSnapshot } from './snapshot';
import { screenSnapshot, system } from './system';
import type { Button } from './system-actions';

export async function mouseMove(x: unknown, y: unknown): Promise<void> {
  const to = point(x, y);
  await makeRoom(...to);
  // Moving does nothing to a window.
  await system.move(...to);
}

export async function mouseClick(
  x: unknown,
  y: unknown,
  button: unknown,
  terminalKnown = false,
): Promise<void> {
  const at = point(x, y);
  const pressed: Button = button === 'right' || button === 'double' ? button : 'left';
  await assertPointerTarget(...at, pressed, terminalKnown);
  await system.click(...at, pressed);
}

export async function scroll(x: unknown, y: unknown, deltaX: unknown, deltaY: unknown): Promise<void> {
  const at = point(x, y);
  const by = [whole('deltaX', deltaX ?? 0), whole('deltaY', deltaY ?? 0)] as const;
  await assertPointerTarget(...at);
  await system.scroll(...at, ...by);
}

export async function keyboardType(text: unknown, terminalKnown = false): Promise<void> {
  if (typeof text !== 'string' || !text) throw new Error('text fehlt');
  await assertKeyboardTarget(terminalKnown);
  await system.type(text);
}

export async function keyboardPress(keys: unknown, terminalKnown = false): Promise<void> {
  if (!Array.isArray(keys) || !keys.length || keys.some((key) => !isKeyName(key)))
    throw new Error("keys: Liste von Tastennamen erwartet, z. B. ['cmd', 'c']");
  await assertKeyboardTarget(terminalKnown);
  await system.press(keys);
}

/** Windows takes a control character for Ctrl and a letter, and the helpers trim what the guards still see. */
const isKeyName = (key: unknown): key is string => typeof key === 'string' && !/\p{C}/u.test(key);

const point = (x: unknown, y: unknown): [number, number] => [whole('x', x), whole('y', y)];

function whole(name: string, value: unknown): number {
  const number = Math.round(numberOf(value));
  if (!Number.isFinite(number)) throw new Error(`${name}: Zahl erwartet`);
  return number;
}

/** What the application itself shows gets out of the way first; it would count as its own window. */
async function makeRoom(x: number, y: number): Promise<void> {
  const { catDodge } = surroundings();
  await Promise.all([overlayDodge(x, y), screenUiDodge(x, y), islandDodge(x, y), catDodge(x, y)]);
}

async function assertPointerTarget(
  x: number,
  y: number,
  button?: Button,
  terminalKnown = true,
): Promise<void> {
  await makeRoom(x, y);
  const passThrough = (window: Parameters<typeof screenUiPassThrough>[0]) =>
    screenUiPassThrough(window, x, y);
  const snapshot = await screenSnapshot();
  refuse(pointerBlockReason(snapshot, x, y, ownPids(), { button, passThrough }));
  assertTerminalKnown(snapshot, terminalKnown);
  if (!terminalKnown && isTerminalAt(snapshot, x, y, { passThrough })) throw new Error(TERMINAL_BEHIND);
}

async function assertKeyboardTarget(terminalKnown: boolean): Promise<void> {
  const snapshot = await screenSnapshot();
  refuse(keyboardBlockReason(snapshot, ownPids()));
  assertTerminalKnown(snapshot, terminalKnown);
}

/** An app that was just opened, or brought to the front for this click, may be a terminal that nobody judged. */
function assertTerminalKnown({ front }: ScreenSnapshot, known: boolean): void {
  if (!known && isTerminal(front)) throw new Error(TERMINAL_APPEARED);
}

function refuse(reason: string | null): void {
  if (reason) throw new Error(`Gesperrt: ${reason}`);
}

const ownPids = (): Set<number> => new Set([process.pid, ...app.getAppMetrics().map(({ pid }) => pid)]);
