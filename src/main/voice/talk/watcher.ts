import { type ChildProcess, spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { helperPath } from 'computer-use/helper-path';
import { islandStopKey } from 'computer-use/island';
import { IS_MAC, IS_WIN, OS_SUPPORTED } from 'computer-use/platform';
import { getMacPermissions, promptAccessibility } from 'computer-use/policy/mac-permissions';
import { app, globalShortcut, shell } from 'electron';
import { t } from '../../texts/t';
import { voiceLog } from '../voice-log';
import { pushIslandSettings } from './island-feed';
import { stopKey, talkKey } from './keys';
import { toggleLabel } from './labels';
import { cancelPress, isPressed, pressDown, pressedByAgent, pressUp } from './press';
import { PLATFORM_KEYS, talk } from './state';
import { draw, idle, showError } from './view';

const TOGGLE = 'CommandOrControl+Shift+Space';
const KEYS_PANE = 'x-apple.systempreferences:com.apple.preference.security?Privacy_ListenEvent';
const NO_PERMISSION = 2;
const MOST_FAILS = 3;
const RETRY_MS = 3000;
const AFTER_GRANT_MS = 1500;
const SETTLE_MS = 1000;

let watcher: ChildProcess | null = null;
/** How often the key watcher has ended since it last worked. */
let fails = 0;
let retryTimer: NodeJS.Timeout | undefined;
let settle = () => {};
/** Resolves once it is known whether the talk key can be held, or after a second. */
export let modeKnown = Promise.resolve();

/** Starts the program that watches the talk key in all applications. Restarts it if the key has changed. */
export function startWatcher(): void {
  stopWatcher();
  if (!OS_SUPPORTED || (!app.isPackaged && process.env.ZAVI_BOLM_NO_TALK === '1')) return;
  const [program, ...args] = commandLine();
  let child: ChildProcess;
  try {
    child = spawn(helperPath(program), args, { stdio: ['pipe', 'pipe', 'ignore'], windowsHide: true });
  } catch {
    takeShortcut();
    return;
  }
  watcher = child;
  modeKnown = new Promise((known) => {
    settle = known;
    setTimeout(known, SETTLE_MS);
  });
  // The program may end without reading its input.
  child.stdin?.on('error', () => {});
  createInterface({ input: child.stdout! }).on('line', (line) => {
    if (watcher === child) handleLine(line);
  });
  child.once('error', () => {
    if (watcher === child) ended(takeShortcut);
  });
  child.once('exit', (code) => {
    if (watcher === child) ended(() => code !== NO_PERMISSION && startLater());
  });
}

/** Ends the program that watches the talk key. Doesn't update the display, because this also runs at quit. */
export function endWatcher(): void {
  const child = watcher;
  watcher = null;
  clearTimeout(retryTimer);
  child?.stdin?.end();
  child?.kill();
}

function stopWatcher(): void {
  endWatcher();
  if (globalShortcut.isRegistered(TOGGLE)) globalShortcut.unregister(TOGGLE);
  // Without the watcher, the release of the key would go unnoticed.
  cancelPress();
  setMode('off');
}

/** Handles the end of the program. Cancels a press, because the release of the key would go unnoticed. */
function ended(next: () => void): void {
  watcher = null;
  if (talk.mode === 'hold') {
    cancelPress();
    // Until the watcher runs again, the island registers the stop shortcut itself.
    setMode('off');
  }
  next();
}

function startLater(): void {
  fails += 1;
  if (fails > MOST_FAILS) takeShortcut();
  else retryTimer = setTimeout(startWatcher, RETRY_MS * fails);
}

function commandLine(): ['key-watch' | 'os-helper', ...string[]] {
  const { code, kind } = talkKey(talk.settings.key, PLATFORM_KEYS);
  if (IS_WIN) return ['os-helper', 'keywatch', `${code}`];
  const stop = stopKey(talk.settings.stopKey, PLATFORM_KEYS);
  return ['key-watch', 'watch', `${code}`, kind, ...(stop ? [`${stop.code}`, stop.mods] : [])];
}

function handleLine(line: string): void {
  const { type, code, synthetic } = messageOf(line);
  switch (type) {
    case 'ready':
      voiceLog('talk: key-watch ready');
      fails = 0;
      setMode('hold');
      if (talk.view.error?.actions[0]?.id === 'keys') idle();
      break;
    case 'down':
      voiceLog('talk: key down');
      void pressDown();
      break;
    case 'up':
      voiceLog('talk: key up');
      void pressUp();
      break;
    case 'cancel':
      cancelPress();
      break;
    case 'stop':
      islandStopKey(synthetic === true);
      break;
    case 'error':
      if (code !== 'permission') break;
      voiceLog('talk: key-watch no permission -> toggle');
      takeShortcut();
      showError(
        talk.mode === 'toggle' ? t('talk.noKeys', { toggle: toggleLabel('long') }) : t('talk.noKeysAtAll'),
        'keys',
      );
  }
}

function messageOf(line: string): { type?: unknown; code?: unknown; synthetic?: unknown } {
  try {
    return JSON.parse(line) ?? {};
  } catch {
    return {};
  }
}

/** Registers the shortcut that replaces holding the key: pressed once to start, and again to send. */
function takeShortcut(): void {
  let ours = globalShortcut.isRegistered(TOGGLE);
  try {
    ours ||= globalShortcut.register(TOGGLE, toggle);
  } catch {}
  // Another program may already use the shortcut.
  setMode(ours ? 'toggle' : 'off');
}

function toggle(): void {
  if (isPressed()) void pressUp();
  else if (!pressedByAgent()) void pressDown(true);
}

function setMode(mode: typeof talk.mode): void {
  talk.mode = mode;
  if (mode !== 'off') settle();
  pushIslandSettings();
  draw();
}

/** Asks macOS for permission to watch keys. */
export async function grantKeys(): Promise<void> {
  if (!IS_MAC) return;
  await new Promise<void>((done) => {
    const request = spawn(helperPath('key-watch'), ['request'], { stdio: 'ignore' });
    request.once('error', () => done());
    request.once('exit', () => done());
  });
  if (getMacPermissions().accessibility !== 'granted') promptAccessibility();
  await shell.openExternal(KEYS_PANE).catch(() => {});
  setTimeout(startWatcher, AFTER_GRANT_MS);
}
