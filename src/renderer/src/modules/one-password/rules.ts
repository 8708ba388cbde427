import type { AccountVault, OnePasswordState, VaultRef } from '@shared/bolm-bridge';
import type { ModuleLocalLink, ModuleRecord } from '@/lib/records/modules';
import { hasText, type TextKey } from '@/lib/texts/translate';

export type Way = 'desktop' | 'token';

/** Returns the name of the operating system's identity check, for example by fingerprint. */
export const biometricName = (): string =>
  document.documentElement.dataset.platform === 'win32' ? 'Windows Hello' : 'Touch ID';

/** Returns whether agents can use the 1Password app here. `old` means that this application needs an update first. */
export function desktopAppSupport(
  hasLink: boolean,
  state: OnePasswordState | undefined,
): 'yes' | 'no' | 'old' {
  if (!hasLink) return 'old';
  return state?.supported === false ? 'no' : 'yes';
}

/** Returns whether agents reach this person's 1Password through this computer, even if it is offline now. */
export const isLinkedHere = (
  { connected, local }: ModuleRecord,
  state: OnePasswordState | undefined,
): boolean =>
  connected &&
  local?.way === 'desktop' &&
  state !== undefined &&
  ['here', 'hereOffline'].includes(desktopLinkPlace(local, state));

type Place = 'elsewhere' | 'otherUser' | 'here' | 'hereOffline' | 'lostHere';

export function desktopLinkPlace(local: ModuleLocalLink, state: OnePasswordState | undefined): Place {
  if (!state || !local.device_id || state.linkId !== local.device_id) return 'elsewhere';
  if (state.otherUser) return 'otherUser';
  if (!state.enabled) return 'lostHere';
  return state.online ? 'here' : 'hereOffline';
}

const PERSONAL = ['personal', 'private', 'privat', 'persönlich', 'employee', 'mitarbeiter'];

export const isPersonalVaultName = (title: string): boolean => PERSONAL.includes(title.trim().toLowerCase());

/** Returns the vaults to preselect: those chosen before, or else one whose name suggests that it is for agents. */
export function defaultVaultIds(vaults: readonly AccountVault[], before: readonly VaultRef[] = []): string[] {
  const kept = before.filter(({ id }) => vaults.some((vault) => vault.id === id)).map(({ id }) => id);
  if (kept.length > 0) return kept;
  const made = vaults.find(({ title }) => /zavi|bolm|agent/i.test(title));
  return made ? [made.id] : [];
}

/** Returns the code of an error from the service, which may be in its `detail`. */
export function onePasswordErrorCode(failure: unknown): string {
  const { detail, code } = (failure ?? {}) as { detail?: { code?: unknown }; code?: unknown };
  return (
    [detail?.code, code].find((each): each is string => typeof each === 'string' && each !== '') ?? 'failed'
  );
}

export function onePasswordErrorKey(code: string): TextKey {
  const key = `op.err.${code}`;
  return hasText(key) ? key : 'op.err.failed';
}
