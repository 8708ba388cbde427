/*
 * Holds the application's single update state and drives the service that changes it. Checks start
 * from timers or from the page, and the service answers with events that report turns into the
 * next state for the page and the listeners. The service is created at the first check and shared
 * from then on. Installing is possible only from the ready state.
 */
import type { UpdateState } from '@shared/bolm-bridge';
import { app } from 'electron';
import { handle } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { nextUpdateState } from './next-state';
import { simulatedService } from './simulated-service';
import type { UpdateEvent, UpdateService } from './update-service';

const FIRST_CHECK_MS = 8_000;
const CHECK_EVERY_MS = 4 * 60 * 60 * 1000;
const FIRST_SIMULATED_CHECK_MS = 2_500;

/**
 * A packaged application ignores the variable, so it can't end up simulating updates.
 */
const simulation = app.isPackaged ? '' : (process.env.BOLM_FAKE_UPDATE ?? '');
const updatesOn =
  !process.windowsStore && (simulation !== '' || app.isPackaged || process.env.ZAVI_BOLM_UPDATE_DEV === '1');

let state: UpdateState = { status: 'idle' };
let service: Promise<UpdateService> | null = null;
const listeners: ((state: UpdateState) => void)[] = [];

export const getUpdateState = (): UpdateState => state;

/** Returns whether updates are offered to the person. Some development runs only check for them. */
export const updatesEnabled = (): boolean => updatesOn && (app.isPackaged || simulation !== '');

export function onUpdateState(listener: (state: UpdateState) => void): void {
  listeners.push(listener);
}

/**
 * The handlers are registered even if updates are off, so the page still gets an answer, which is
 * then the idle state.
 */
export function initUpdater(): void {
  handle('bolm:update-get', getUpdateState);
  handle('bolm:update-check', () => {
    checkForUpdates();
    return state;
  });
  handle('bolm:update-install', installUpdate);
  if (!updatesOn) return;
  if (simulation) {
    setTimeout(checkForUpdates, FIRST_SIMULATED_CHECK_MS);
    return;
  }
  setTimeout(() => {
    checkForUpdates();
    setInterval(checkForUpdates, CHECK_EVERY_MS).unref();
  }, FIRST_CHECK_MS).unref();
}

export function checkForUpdates(): void {
  if (!updatesOn) return;
  // Reported before the library has loaded, so that the response to the page's request already says `checking`.
  report({ type: 'checking' });
  void getService()
    .then((updates) => updates.check())
    .catch((error: unknown) =>
      report({ type: 'failed', message: error instanceof Error ? error.message : String(error) }),
    );
}

export function installUpdate(): void {
  // The page can send this request at any time, so the state is checked here as well.
  if (!updatesOn || state.status !== 'ready') return;
  setImmediate(async () => {
    const updates = await getService();
    updates.quitAndInstall();
  });
}

function getService(): Promise<UpdateService> {
  // The promise is stored, not its result, so calls made while the library is still loading share
  // one service.
  service ??= simulation
    ? Promise.resolve(simulatedService(report, simulation === 'error'))
    : import('./electron-updater-service').then(({ electronUpdaterService }) =>
        electronUpdaterService(report, {
          url: process.env.ZAVI_BOLM_UPDATE_URL ?? '',
          packaged: app.isPackaged,
        }),
      );
  return service;
}

function report(event: UpdateEvent): void {
  const next = nextUpdateState(state, event);
  // Every checking event can yield a new object, so comparing identity alone would announce a
  // repeated check again.
  if (next === state || (next.status === 'checking' && state.status === 'checking')) return;
  // Assigned before anyone is told, because listeners such as the tray read it through
  // getUpdateState.
  state = next;
  sendTo('main', 'bolm:update-state', state);
  for (const listener of listeners) listener(state);
}
