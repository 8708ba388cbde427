import { app } from 'electron';
import { cursorsAct } from '../cursors';
import { isClickedThrough } from '../floating/floating-window';
import {
  CLIPBOARD_CHANGED,
  isSameApp,
  isTerminal,
  isTerminalMenu,
  keyboardBlockReason,
  openTerminalMenu,
  pointerBlockReason,
  TERMINAL_APPEARED,
  TERMINAL_PASTE,
  terminalAt,
} from '../guards/input-guard';
import { interruption } from '../interruption';
import { islandDodge } from '../island';
import { overlayDodge } from '../overlay';
import { ownPids } from '../own-pids';
import { blocked, missing, Refusal } from '../refusal';
import { screenUiDodge } from '../screen-ui';
import { dependencies } from '../setup';
import { readClipboard, textCopiedByAgent } from '../tools/clipboard';
import { numberOf } from '../values';
import { inputCheck } from './input-check';
import { NUL } from './programs';
import type { ScreenSnapshot, SnapshotApp, SnapshotWindow } from './snapshot';
import { screenSnapshot, system } from './system';
import type { Button } from './system-actions';

/** Parts of a text up to this length are typed within `LOOK_MS`, even on Windows, which takes 16 ms per character. */
const SHORT = 9;
const LOOK_MS = 150;
/** Matches before line breaks: all characters for which a native helper presses Enter. Empty lines share a look. */
const LINE_BREAKS = /(?<![\n\r\v\f\x85\u2028\u2029])(?=[\n\r\v\f\x85\u2028\u2029])/;

const TYPING_CUT = new Refusal(
  'Beim Tippen kam etwas anderes nach vorne. Ein Teil des Textes ist getippt -- erst hinsehen, dann den Rest tippen.',
  'Something else came to the front while typing. Part of the text was typed.',
  'Beim Tippen kam etwas anderes nach vorne. Ein Teil des Textes ist getippt.',
);

export async function mouseMove(x: unknown, y: unknown): Promise<void> {
  const to = point(x, y);
  await makeRoom(...to, false);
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

export async function keyboardType(text: unknown): Promise<void> {
  if (typeof text !== 'string' || !text) throw missing('text');
  if (text.includes('\0')) throw NUL;
  const front = await assertKeyboardTarget();
  cursorsAct('type', null);
  await untilSwitched(async (stop) => {
    for (const [at, part] of text.split(LINE_BREAKS).entries()) {
      // A single look may fail by chance.
      if (at > 0 && !(await goesOn(front).catch(() => goesOn(front).catch(() => false)))) throw TYPING_CUT;
      let isTyped = false;
      let isLooking = false;
      const watch = async () => {
        if (isLooking) return;
        isLooking = true;
        // One failed look doesn't end the typing, since another one follows soon.
        const isSame = await goesOn(front).catch(() => true);
        isLooking = false;
        // A look that ends late must not stop the next part, before which there is another look.
        if (!isSame && !isTyped) stop();
      };
      const timer = part.length > SHORT ? setInterval(watch, LOOK_MS) : undefined;
      await system.type(part).finally(() => clearInterval(timer));
      isTyped = true;
    }
  });
}

/** Whether the rest of a text would still reach the app in which its typing began. */
async function goesOn(started: SnapshotApp): Promise<boolean> {
  const snapshot = await screenSnapshot();
  const { front } = snapshot;
  // A program of Windows can have its own console.
  const isSame = isSameApp(front, started) && isTerminal(front) === isTerminal(started);
  return isSame && !keyboardBlockReason(snapshot, ownPids());
}

/**
 * Runs `type`, and gives it a function that ends its typing. The typing also ends when the person switches to this
 * application. Otherwise, the rest of a long text could end up in their own message or answer a question.
 */
async function untilSwitched(type: (stop: () => void) => Promise<void>): Promise<void> {
  const running = interruption.getStore();
  const switched = new AbortController();
  const stop = () => switched.abort(TYPING_CUT);
  const signal = () => AbortSignal.any([switched.signal, ...(running ? [running()] : [])]);
  app.once('browser-window-focus', stop);
  try {
    await interruption.run(signal, type, stop);
  } finally {
    app.off('browser-window-focus', stop);
  }
}

export async function keyboardPress(keys: unknown): Promise<void> {
  if (!Array.isArray(keys) || !keys.length || keys.some((key) => !isKeyName(key)))
    throw new Refusal(
      "keys: Liste von Tastennamen erwartet, z. B. ['cmd', 'c']",
      "keys: a list of key names is expected, such as ['cmd', 'c']",
    );
  await assertKeyboardTarget(keys.length === 1 && /^\s*esc(ape)?\s*$/i.test(keys[0]));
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
async function makeRoom(x: number, y: number, acts = true): Promise<void> {
  const { catDodge } = dependencies();
  await Promise.all([overlayDodge(x, y), screenUiDodge(x, y, acts), islandDodge(x, y), catDodge(x, y)]);
}

async function assertPointerTarget(x: number, y: number, button?: Button): Promise<void> {
  await makeRoom(x, y);
  const passThrough = (window: SnapshotWindow) => isClickedThrough(window, { x, y });
  const snapshot = await screenSnapshot();
  const options = { button, passThrough };
  refuse(pointerBlockReason(snapshot, x, y, ownPids(), options));
  await assertUnchanged(snapshot);
  const isApproved = inputCheck.getStore()?.forTerminal;
  const terminal = button && !isApproved ? terminalAt(snapshot, x, y, options) : null;
  const pasted = terminal && (await readClipboard());
  // Text that an agent has copied by clicks looks like the person's own, so the menu is refused for any text.
  if (pasted && (pasted === textCopiedByAgent() || isTerminalMenu(terminal, snapshot.windows)))
    refuse(TERMINAL_PASTE);
}

/** Returns the app in front, which gets the keys. */
async function assertKeyboardTarget(closesMenu = false): Promise<SnapshotApp> {
  const snapshot = await screenSnapshot();
  const { front } = snapshot;
  refuse(keyboardBlockReason(snapshot, ownPids()));
  // Since the request was checked, a terminal may have come to the front.
  if (isTerminal(front) && !inputCheck.getStore()?.forTerminal) throw TERMINAL_APPEARED;
  await assertUnchanged(snapshot);
  // Keys could choose "Paste" in the menu.
  if (!closesMenu && isTerminal(front) && openTerminalMenu(snapshot) && (await readClipboard()))
    refuse(TERMINAL_PASTE);
  return front!;
}

/** Refuses an input that would reach or paste something other than what was checked. */
async function assertUnchanged(snapshot: ScreenSnapshot): Promise<void> {
  const { clipboard, elsewhere } = inputCheck.getStore() ?? {};
  const reason = elsewhere?.(snapshot);
  if (reason) throw reason;
  if (clipboard !== undefined && (await readClipboard()) !== clipboard) throw CLIPBOARD_CHANGED;
}

function refuse(reason: Refusal | null): void {
  if (reason) throw blocked(reason);
}
