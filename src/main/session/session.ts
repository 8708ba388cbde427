import { sendTo } from '../ipc/windows';
import { systemCipher } from '../settings/cipher';
import { mainSettings } from '../settings/main-settings';
import { TokenVault } from './token-vault';

const vault = new TokenVault(mainSettings, systemCipher);
const listeners = new Set<() => void>();

/** Before anything reads a token. */
export function migrateSessionTokens(): void {
  const moved = vault.migrate();
  if (moved.length > 0) console.info(`[Bolm] Anmeldung verschlüsselt abgelegt (${moved.join(', ')}).`);
}

export const getAuthToken = (): string | null => vault.get('authToken');

/** Listeners hear of a change after the main page, in the order in which they were added. */
export function onAuthChanged(listener: () => void): void {
  listeners.add(listener);
}

export function setSession(token: string, refreshToken: string | null): void {
  vault.set('authToken', token);
  vault.set('refreshToken', refreshToken);
  announce();
}

export function clearSession(): void {
  vault.clear();
  announce();
}

function announce(): void {
  sendTo('main', 'bolm:auth-changed');
  for (const listener of listeners) listener();
}
