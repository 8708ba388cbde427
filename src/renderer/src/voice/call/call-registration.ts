/*
 * Tells the service when a call begins and ends, with heartbeats in between. A call ends just
 * once: by hanging up, by closing the page, or because the service reports by a heartbeat's status
 * or a page event that it is over. Whichever comes first sets `over`, and the rest then do
 * nothing. Quitting the application is held up until the end has been dealt with.
 */
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { CallPlace } from '@/lib/api/voice';
import { onPageEvent } from '@/lib/page-events';
import { finishAtQuit } from '@/store/sending/finish-at-quit';
import { getApi, getBridge } from '@/store/state';
import type { CallTarget } from '../call-target';

const HEARTBEAT_MS = 15_000;
const TAKEN_OVER: ApiError['status'] = 409;

function placeOf(target: CallTarget): CallPlace {
  const { kind, channelId } = target;
  if (kind === 'thread') return { kind, channel_id: channelId, thread_root_id: target.rootId };
  return { kind: kind === 'meeting' ? 'channel' : kind, channel_id: channelId };
}

/** Registers a call with the service. If that fails, the call still works. Returns the function that unregisters it. */
export function registerCall(target: CallTarget, onTakenOver: () => void): () => void {
  const api = getApi();
  // Null until the service has answered. Heartbeats are skipped until then.
  let id: string | null = null;
  let over = false;
  const releaseQuit = finishAtQuit();

  const start = async () => {
    const device = await getBridge()
      ?.device.get()
      .catch(() => null);
    // Hung up while the device was being looked up: the service never hears of this call.
    if (over || !api) return;
    const answer = await api.startVoiceCall(placeOf(target), device?.enabled ? device.deviceId : null);
    if (typeof answer !== 'string' || !answer) return;
    // Hung up while the request was on its way. `end` had no id to send then, so the call is ended
    // here.
    if (over) await api.endVoiceCall(answer);
    else id = answer;
  };
  const lost = () => {
    if (over) return;
    stop();
    releaseQuit();
    onTakenOver();
  };
  const beat = () => {
    if (!id) return;
    api?.voiceCallHeartbeat(id).catch((failure) => {
      if (toApiError(failure).status === TAKEN_OVER) lost();
    });
  };
  const timer = setInterval(beat, HEARTBEAT_MS);
  const forget = onPageEvent('bolm-call-ended', ({ call_id }) => call_id === id && lost());
  const end = () => {
    if (over) return;
    stop();
    // Without an id, waits for `started`, which ends the call itself if an id still arrives.
    // Failures are swallowed in both cases, so quitting is released anyway.
    const ended = id ? api?.endVoiceCall(id).catch(() => {}) : started;
    void Promise.resolve(ended).then(releaseQuit);
  };
  const stop = () => {
    over = true;
    clearInterval(timer);
    forget();
    window.removeEventListener('pagehide', end);
  };
  // React runs no clean-up functions when the page is closed or reloaded.
  window.addEventListener('pagehide', end);
  const started = start().catch(() => {});
  return end;
}
