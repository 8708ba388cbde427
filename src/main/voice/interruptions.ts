import type { VoiceEvent } from '@shared/bolm-bridge';
import { app, type BrowserWindow, powerMonitor } from 'electron';
import { kindOf, sendTo, sendToWindow } from '../ipc/windows';
import { voiceCallOpener, voiceCallWindow } from '../window/call-window';
import { voiceLog } from './voice-log';

const STOP: VoiceEvent = { type: 'interrupt', reason: 'background' };

/** Makes pages stop recording when their window is hidden or the screen locked: nobody may be recorded unnoticed. */
export function watchInterruptions(): void {
  app.on('browser-window-created', (_event, window) => {
    window.on('minimize', () => outOfSight(window, 'minimize'));
    window.on('hide', () => outOfSight(window, 'hide'));
  });
  powerMonitor.on('lock-screen', () => away('lock-screen'));
  powerMonitor.on('suspend', () => away('suspend'));
}

function outOfSight(window: BrowserWindow, event: 'minimize' | 'hide'): void {
  // The small windows record only for push-to-talk, which handles this itself.
  const kind = kindOf(window.webContents);
  if (kind !== 'main' && kind !== 'call') return;
  if (window === voiceCallWindow() || window === voiceCallOpener()) {
    voiceLog(`${event} (Anruf läuft weiter)`);
    return;
  }
  voiceLog(`interrupt ${event}`);
  sendToWindow(kind, window, 'bolm:voice-event', STOP);
}

function away(event: 'lock-screen' | 'suspend'): void {
  voiceLog(`interrupt ${event}`);
  sendTo('main', 'bolm:voice-event', STOP);
  sendTo('call', 'bolm:voice-event', STOP);
}
