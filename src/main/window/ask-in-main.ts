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

/** The page asks for it when it starts, so a reload only shows it again. */
let open: Open | null = null;

export function registerLongApprovals(): void {
  handle('bolm:long-approval-get', () => ({ approval: open?.approval ?? null }));
  listen('bolm:long-approval-answer', ({ id, allow }) => {
    // An answer may come late, and another question be open by then.
    if (open?.approval.id === id) open.end(allow);
  });
}

/** Null when nobody has answered by the time that `signal` ends it. */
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
    // Before the window comes forward: keys meant for another app find the question there, not a message's field.
    sendTo('main', 'bolm:long-approval-state', { approval: open.approval });
    revealBolmWindow();
    if (process.platform === 'darwin') app.focus({ steal: true });
  });
}
