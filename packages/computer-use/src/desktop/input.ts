import { app } from 'electron';
import { cursorsAct } from '../cursors';
import type { ForTerminal } from '../desktop-tools';
import { isClickedThrough } from '../floating/floating-window';
import {
  CLIPBOARD_CHANGED,
  isTerminal,
  keyboardBlockReason,
  OWN_WINDOW,
  pointerBlockReason,
  TERMINAL_APPEARED,
} from '../guards/input-guard';
import { interruption } from '../interruption';
import { islandDodge } from '../island';
import { overlayDodge } from '../overlay';
import { ownPids } from '../own-pids';
import { blocked, missing, Refusal } from '../refusal';
import { screenUiDodge } from '../screen-ui';
import { dependencies } from '../setup';
import { readClipboard } from '../tools/clipboard';
import { numberOf } from '../values';
import type { SnapshotWindow } from './snapshot';
import { screenSnapshot, system } from './system';
import type { Button } from './system-actions';

export async function mouseMove(x: unknown, y: unknown): Promise<void> {
  const to = point(x, y);
  await makeRoom(...to);
  // The target isn't checked, since moving the pointer changes nothing in a window.
  cursorsAct('move', { x: to[0], y: to[1] });
  await system.move(...to);
}

export async function mouseClick(x: unknown, y: unknown, button: unknown): Promise<void> {
  const at = point(x, y);
  const pressed: Button = button === 'right' || button === 'double' ? button : 'left';
  await assertPointerTarget(...at, pressed);
  cursorsAct(pressed === 'left' ? 'click' : pressed, { x: at[0], y: at[1] });
  await system.click(...at, pressed);
}

export async function scroll(x: unknown, y: unknown, deltaX: unknown, deltaY: unknown): Promise<void> {
  const at = point(x, y);
  const by = [whole('deltaX', deltaX ?? 0), whole('deltaY', deltaY ?? 0)] as const;
  await assertPointerTarget(...at);
  cursorsAct('scroll', { x: at[0], y: at[1] });
  await system.scroll(...at, ...by);
}

export async function keyboardType(text: unknown, forTerminal?: ForTerminal): Promise<void> {
  if (typeof text !== 'string' || !text) throw missing('text');
  await assertKeyboardTarget(forTerminal);
  cursorsAct('type', null);
  await whileAway(() => system.type(text));
}

/**
 * Stops typing when the person switches to this application. Otherwise, the rest of a long text could end up in their
 * own message or answer a question.
 */
async function whileAway(type: () => Promise<unknown>): Promise<void> {
  const running = interruption.getStore();
  const back = new AbortController();
  const come = () => back.abort(blocked(OWN_WINDOW));
  const signal = () => AbortSignal.any([back.signal, ...(running ? [running()] : [])]);
  app.once('browser-window-focus', come);
  try {
    await interruption.run(signal, type);
  } finally {
    app.off('browser-window-focus', come);
  }
}

export async function keyboardPress(keys: unknown, forTerminal?: ForTerminal): Promise<void> {
  if (!Array.isArray(keys) || !keys.length || keys.some((key) => !isKeyName(key)))
    throw new Refusal(
      "keys: Liste von Tastennamen erwartet, z. B. ['cmd', 'c']",
      "keys: a list of key names is expected, such as ['cmd', 'c']",
    );
  await assertKeyboardTarget(forTerminal);
  cursorsAct('type', null);
  await system.press(keys);
}

/**
 * Rejects control and invisible characters. Windows reads some as Ctrl and a letter, and the native helpers trim
 * others, so that the pressed key would differ from the one that was checked.
 */
const isKeyName = (key: unknown): key is string => typeof key === 'string' && !/\p{C}/u.test(key);

const point = (x: unknown, y: unknown): [number, number] => [whole('x', x), whole('y', y)];

function whole(name: string, value: unknown): number {
  const number = Math.round(numberOf(value));
  if (!Number.isFinite(number)) throw new Refusal(`${name}: Zahl erwartet`, `${name}: a number is expected`);
  return number;
}

/** Moves this application's floating windows out of the way, since agents may not click on its windows. */
async function makeRoom(x: number, y: number): Promise<void> {
  const { catDodge } = dependencies();
  await Promise.all([overlayDodge(x, y), screenUiDodge(x, y), islandDodge(x, y), catDodge(x, y)]);
}

async function assertPointerTarget(x: number, y: number, button?: Button): Promise<void> {
  await makeRoom(x, y);
  const passThrough = (window: SnapshotWindow) => isClickedThrough(window, { x, y });
  refuse(pointerBlockReason(await screenSnapshot(), x, y, ownPids(), { button, passThrough }));
}

async function assertKeyboardTarget(forTerminal?: ForTerminal): Promise<void> {
  const snapshot = await screenSnapshot();
  refuse(keyboardBlockReason(snapshot, ownPids()));
  // Since the request was checked, a terminal may have come to the front, or another text into the clipboard.
  if (isTerminal(snapshot.front) && !forTerminal) throw TERMINAL_APPEARED;
  if (forTerminal?.clipboard !== undefined && (await readClipboard()) !== forTerminal.clipboard)
    throw CLIPBOARD_CHANGED;
}

function refuse(reason: Refusal | null): void {
  if (reason) throw blocked(reason);
}
