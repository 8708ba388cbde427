import { clearNotifySubscription } from '@/store/inbox/notifications';
import { counters, setState } from '../state';

let stopSocket: (() => void) | undefined;

/** Stores the function that closes the live socket, which `disconnect` calls. */
export const keepSocket = (stop: () => void) => {
  stopSocket = stop;
};

export function disconnect(): void {
  stopSocket?.();
  stopSocket = undefined;
  clearNotifySubscription();
}

export function enterUnverified(): void {
  counters.loadGeneration++;
  disconnect();
  setState({ phase: 'unverified', loading: false, conn: 'offline' });
}
