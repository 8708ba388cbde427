/*
 * Holds the page's single client policy state and tells React when it changes. Each change passes
 * through `write`, which sets the verdict together with the policy or version. `identifyClient`
 * has to run first, because `applyClientPolicy` ignores a policy while the version is unknown.
 */
import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import {
  type ClientPolicy,
  clientPolicyVerdict,
  type PolicyPlatform,
  type PolicyVerdict,
} from './client-policy';

interface PolicyState {
  platform: PolicyPlatform | null;
  /** The version of this client. */
  current: string | null;
  policy: ClientPolicy | null;
  verdict: PolicyVerdict;
}

let state: PolicyState = { platform: null, current: null, policy: null, verdict: 'ok' };
const listeners = new Listeners('client policy');

function write(change: Partial<PolicyState>): void {
  // Creates a new object, because `useSyncExternalStore` compares snapshots by identity and would
  // miss a change made in place.
  state = { ...state, ...change };
  listeners.notify();
}

export const getClientPolicy = () => state;

export const useClientPolicy = (): PolicyState => useSyncExternalStore(listeners.subscribe, getClientPolicy);

export const identifyClient = (platform: PolicyPlatform, current: string): void =>
  write({ platform, current, verdict: clientPolicyVerdict(state.policy, current) });

export function applyClientPolicy(policy: ClientPolicy): void {
  if (state.current !== null) write({ policy, verdict: clientPolicyVerdict(policy, state.current) });
}

/** Locks the window, because the service has refused this client. The version numbers in the policy don't matter. */
export const blockClient = (policy: ClientPolicy): void => write({ policy, verdict: 'blocked' });
