import { serviceNow } from '@shared/service-clock';
import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';

/** Agent id → when the person asked the agent to stop, in ms since the epoch by the service's clock. */
type StopRequests = ReadonlyMap<string, number>;

const STOP_REQUEST_TTL_MS = 300_000;

let stopRequests: StopRequests = new Map();
const listeners = new Listeners('stop request');

function replace(change: (next: Map<string, number>) => void): void {
  const next = new Map(stopRequests);
  change(next);
  stopRequests = next;
  listeners.notify();
}

export const getStopRequests = (): StopRequests => stopRequests;

export const subscribeStopRequests = listeners.subscribe;

export const useStopRequests = (): StopRequests =>
  useSyncExternalStore(subscribeStopRequests, getStopRequests);

export const markStopRequested = (agentId: string, at = serviceNow()): void =>
  replace((next) => next.set(agentId, at));

export function clearStopRequested(agentId: string): void {
  if (stopRequests.has(agentId)) replace((next) => next.delete(agentId));
}

export function stopRequestedAt(requests: StopRequests, agentId: string, now = serviceNow()): number | null {
  const at = requests.get(agentId);
  return at !== undefined && now - at < STOP_REQUEST_TTL_MS ? at : null;
}

/** Returns whether the stop request came after the start of the run. An earlier one was meant for another run. */
export function stoppedAfterStart(
  startedAt: number | null | undefined,
  stoppedAt: number | null | undefined,
) {
  if (stoppedAt == null) return false;
  return startedAt == null || startedAt <= stoppedAt;
}

interface StoppableRun {
  /** Whether the run's agent belongs to the person. */
  own: boolean;
  live: boolean;
  startedAt?: number | null;
  stoppedAt?: number | null;
}

export function stopButtonState(run: StoppableRun): 'stop' | 'stopped' | null {
  if (!run.own || !run.live) return null;
  return stoppedAfterStart(run.startedAt, run.stoppedAt) ? 'stopped' : 'stop';
}
