import { sendTo } from '../ipc/windows';
import { systemCipher } from '../settings/cipher';
import { mainSettings } from '../settings/main-settings';
import { fetchPersonId } from './person';
import { TokenVault } from './token-vault';

const vault = new TokenVault(mainSettings, systemCipher);
const listeners = new Set<() => void>();
const personListeners = new Set<() => void>();
const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 5000;
let learning: Promise<void> = Promise.resolve();

/** Encrypts the tokens that older versions stored in plain text. Must run before a token is read. */
export function migrateSessionTokens(): void {
  const moved = vault.migrate();
  if (moved.length > 0) console.info(`[Bolm] Anmeldung verschlüsselt abgelegt (${moved.join(', ')}).`);
}

export const getAuthToken = (): string | null => vault.get('authToken');

/** Returns the id of the signed-in person; empty until the service has sent it. It is stored for offline starts. */
export const getPerson = (): string => (getAuthToken() && mainSettings.get('userId')) || '';

/** Resolves once the service has sent the person's id, or after a sign-out. */
export const whenPersonKnown = (): Promise<void> => learning;

/** Adds a listener that is called when the service has sent the person's id. */
export function onPersonKnown(listener: () => void): void {
  personListeners.add(listener);
}

/** Requests the person's id if it isn't known: after a sign-in, or at the start if an older version didn't store it. */
export function requestPersonId(): void {
  const token = getAuthToken();
  if (token && !getPerson()) learning = askUntilKnown(token);
}

async function askUntilKnown(token: string): Promise<void> {
  for (let pause = FIRST_PAUSE_MS; getAuthToken() === token; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    const id = await fetchPersonId(token).catch(() => '');
    if (getAuthToken() !== token) return;
    if (id) {
      mainSettings.set('userId', id);
      for (const listener of personListeners) listener();
      return;
    }
    await new Promise((done) => setTimeout(done, pause));
  }
}

/** Adds a listener for sign-ins, sign-outs and new tokens. The main page is notified first, then listeners in order. */
export function onAuthChanged(listener: () => void): void {
  listeners.add(listener);
}

export function setSession(token: string, refreshToken: string | null): void {
  // A new token during a session belongs to the same person, so their id stays.
  if (!getAuthToken()) mainSettings.set('userId', '');
  vault.set('authToken', token);
  vault.set('refreshToken', refreshToken);
  requestPersonId();
  announce();
}

export function clearSession(): void {
  vault.clear();
  mainSettings.set('userId', '');
  announce();
}

function announce(): void {
  sendTo('main', 'bolm:auth-changed');
  for (const listener of listeners) listener();
}
