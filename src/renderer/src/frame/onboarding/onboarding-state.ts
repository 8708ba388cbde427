import { useMemo, useSyncExternalStore } from 'react';
import { readStored, writeStored } from '@/lib/page-storage';
import { withoutGuide } from '@/store/agents/agents';
import { getState, useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import {
  FIRST_STATE,
  nextOnboardingStep,
  type OnboardingState,
  onboardingActive,
  parseOnboardingState,
} from './steps';

const CHANGED = 'bolm-onboarding';

/** Every state written since the page loaded, by storage key. Keeps the progress if the storage is unavailable. */
const written = new Map<string, string>();

const read = (key: string | null): string | null => (key && (written.get(key) ?? readStored(key))) || null;

/** Each person has separate progress in each context. */
export const onboardingStorageKey = (userId: string, orgId: string | null): string =>
  `bolm.onboarding.${userId}.${orgId ?? 'me'}`;

/** Takes the storage key, because the person may have switched to another context since the caller began. */
export function changeOnboarding(
  key: string,
  change: Partial<OnboardingState> | ((state: OnboardingState) => Partial<OnboardingState>),
): void {
  const state = parseOnboardingState(read(key)) ?? FIRST_STATE;
  const text = JSON.stringify({ ...state, ...(typeof change === 'function' ? change(state) : change) });
  written.set(key, text);
  writeStored(key, text);
  window.dispatchEvent(new Event(CHANGED));
}

export const goToNextStep = (key: string): void =>
  changeOnboarding(key, (state) => ({ step: nextOnboardingStep(state) }));

function subscribe(listener: () => void): () => void {
  window.addEventListener(CHANGED, listener);
  return () => window.removeEventListener(CHANGED, listener);
}

const keyOf = ({ profile, contextOrgId }: AppState): string | null =>
  profile ? onboardingStorageKey(profile.user.id, contextOrgId) : null;

/** If the workspace failed to load, nobody knows whether it has agents, so the onboarding doesn't begin. */
const isActive = (app: AppState, state: OnboardingState | null): boolean =>
  !app.loading &&
  app.profile !== null &&
  (state !== null || app.loadError === null) &&
  onboardingActive(state, withoutGuide(app.agents).length);

export function useOnboardingState() {
  const key = useStore(keyOf);
  const text = useSyncExternalStore(subscribe, () => read(key));
  const state = useMemo(() => parseOnboardingState(text), [text]);
  const active = useStore((app) => isActive(app, state));
  return { key, state, active };
}

/** Returns whether the onboarding is open. Components use `useOnboardingState` instead. */
export function isOnboardingOpen(): boolean {
  const app = getState();
  return isActive(app, parseOnboardingState(read(keyOf(app))));
}
