import type { UpdateState } from '@shared/bolm-bridge';
import type { UpdateEvent } from './update-service';

const oneDecimal = (value: number) => Math.round(value * 10) / 10;

/**
 * Returns whether macOS refuses to install a downloaded update, because of its signature or because the application
 * runs from a read-only volume.
 */
const isRefusal = (message: string) => /code signature|SQRL|ShipIt|read-only volume/i.test(message);

/** Returns the state after an event, or the same object if the event changes nothing. */
export function nextUpdateState(state: UpdateState, event: UpdateEvent): UpdateState {
  switch (event.type) {
    case 'checking':
      return state.status === 'ready' || state.status === 'downloading' ? state : { status: 'checking' };
    case 'unable':
      return state.status === 'checking' ? { status: 'idle' } : state;
    case 'none':
      return { status: 'none', version: event.version };
    case 'available':
      return { status: 'downloading', version: event.version, percent: 0 };
    case 'progress': {
      const { transferred, total } = event;
      return state.status === 'downloading'
        ? { ...state, percent: oneDecimal(event.percent), transferred, total }
        : state;
    }
    case 'downloaded':
      return { status: 'ready', version: event.version };
    case 'failed':
      // A finished download stays ready if a later check fails, for example offline.
      return state.status === 'ready' && !isRefusal(event.message)
        ? state
        : { status: 'error', message: event.message };
  }
}
