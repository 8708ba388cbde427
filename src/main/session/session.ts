import { sendTo } from '../ipc/windows';
import { systemCipher } from '../settings/cipher';
import { mainSettings } from '../settings/main-settings';
import { askPerson } from './person';
import { TokenVault } from './token-vault';

const vault = new TokenVault(mainSettings, systemCipher);
const listeners = new Set<() => void>();
const personListeners = new Set<() => void>();
const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 5000;
let learning: Promise<void> = Promise.resolve();

/** Before anything reads a token. */
export function migrateSessionTokens(): void {
  const moved = vault.migrate();
  if (moved.length > 0) console.info(`[Bolm] Anmeldung verschlüsselt abgelegt (${moved.join(', ')}).`);
}

export const getAuthToken = (): string | null => vault.get('authToken');

/** The id of whoever is signed in. Empty until the service has said so; then kept, for a start without a line. */
export const getPerson = (): string => (getAuthToken() && mainSettings.get('userId')) || '';

/** Done once the service has said who is signed in, or nobody is any more. */
export const personKnown = (): Promise<void> => learning;

/** Listeners hear when it has. */
export function onPersonKnown(listener: () => void): void {
  personListeners.add(listener);
}

/** At the start, for a sign-in from before this was kept, and after each sign-in. */
export function learnPerson(): void {
  const token = getAuthToken();
  if (token && !getPerson()) learning = askUntilKnown(token);
}

async function askUntilKnown(token: string): Promise<void> {
  for (let pause = FIRST_PAUSE_MS; getAuthToken() === token; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    const id = await askPerson(token).catch(() => '');
    if (getAuthToken() !== token) return;
    if (id) {
      mainSettings.set('userId', id);
      for (const listener of personListeners) listener();
      return;
    }
    await new Promise((done) => setTimeout(done, pause));
  }
}

/** Listeners hear of a change after the main page, in the order in which they were added. */
export function onAuthChanged(listener: () => void): void {
  listeners.add(listener);
}

export function setSession(token: string, refreshToken: string | null): void {
  // Only the same person gets a new token while they are signed in.
  if (!getAuthToken()) mainSettings.set('userId', '');
  vault.set('authToken', token);
  vault.set('refreshToken', refreshToken);
  learnPerson();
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
