import type { UpdateState } from '@shared/bolm-bridge';
import type { UpdateEvent } from './update-service';

const oneDecimal = (value: number) => Math.round(value * 10) / 10;

/**
 * macOS refused the downloaded update, which can't be installed: for its signature, or since the application runs from
 * where it was downloaded.
 */
const isRefusal = (message: string) => /code signature|SQRL|ShipIt|read-only volume/i.test(message);

/** The state after an event; the same record when the event changes nothing. */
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
      // Being offline for a while takes no finished download away.
      return state.status === 'ready' && !isRefusal(event.message)
        ? state
        : { status: 'error', message: event.message };
  }
}
