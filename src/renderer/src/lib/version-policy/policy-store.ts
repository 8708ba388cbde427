/*
 * Holds one shared state with the client's version, the policy and the verdict on both. Changes go
 * through `write`, which replaces the object and then calls the listeners, so components that use
 * the hook render again. `identifyClient` has to come before `applyClientPolicy`, which ignores a
 * policy while the version is unknown.
 */
import { useSyncExternalStore } from 'react';
import {
  type ClientPolicy,
  clientPolicyVerdict,
  type PolicyPlatform,
  type PolicyVerdict,
} from './client-policy';

export interface PolicyState {
  platform: PolicyPlatform | null;
  /** This client's version label. */
  current: string | null;
  policy: ClientPolicy | null;
  verdict: PolicyVerdict;
}

let state: PolicyState = { platform: null, current: null, policy: null, verdict: 'ok' };
const listeners = new Set<() => void>();

function write(change: Partial<PolicyState>): void {
  // React compares snapshots by identity, so changing the old object in place would go unnoticed.
  state = { ...state, ...change };
  // The copy keeps this round stable if a listener subscribes or unsubscribes meanwhile.
  for (const listener of [...listeners]) {
    try {
      listener();
    } catch (error) {
      console.error('[bolm] client policy listener', error);
    }
  }
}

export const getClientPolicy = () => state;

function subscribeClientPolicy(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export const useClientPolicy = (): PolicyState =>
  useSyncExternalStore(subscribeClientPolicy, getClientPolicy);

export const identifyClient = (platform: PolicyPlatform, current: string): void =>
  write({ platform, current, verdict: clientPolicyVerdict(state.policy, current) });

export function applyClientPolicy(policy: ClientPolicy): void {
  if (state.current !== null) write({ policy, verdict: clientPolicyVerdict(policy, state.current) });
}

/** The service refused this client, so it is outdated whatever the versions say. */
export const blockClient = (policy: ClientPolicy): void => write({ policy, verdict: 'blocked' });
