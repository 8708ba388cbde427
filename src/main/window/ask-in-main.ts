import { randomUUID } from 'node:crypto';
import type { LongApproval } from '@shared/bolm-bridge';
import { app } from 'electron';
import { handle, listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';
import { revealBolmWindow } from './main-window';

interface Open {
  approval: LongApproval;
  end(allow: boolean | null): void;
}

/** The open question. The page requests it when it starts, so a reload shows it again. */
let open: Open | null = null;

export function registerLongApprovals(): void {
  handle('bolm:long-approval-get', () => ({ approval: open?.approval ?? null }));
  listen('bolm:long-approval-answer', ({ id, allow }) => {
    // When a late answer arrives, another question may already be open.
    if (open?.approval.id === id) open.end(allow);
  });
}

/** Asks the person in the main window. Resolves to null if `signal` or another question ends it without an answer. */
export function askInMain(asked: Omit<LongApproval, 'id'>, signal: AbortSignal): Promise<boolean | null> {
  open?.end(null);
  if (signal.aborted) return Promise.resolve(null);
  return new Promise((resolve) => {
    const giveUp = () => end(null);
    const end = (allow: boolean | null) => {
      open = null;
      signal.removeEventListener('abort', giveUp);
      sendTo('main', 'bolm:long-approval-state', { approval: null });
      resolve(allow);
    };
    open = { approval: { ...asked, id: randomUUID() }, end };
    signal.addEventListener('abort', giveUp);
    // Sent before the window comes to the front, so that keys meant for another app can't end up in a message field.
    sendTo('main', 'bolm:long-approval-state', { approval: open.approval });
    revealBolmWindow();
    if (process.platform === 'darwin') app.focus({ steal: true });
  });
}
