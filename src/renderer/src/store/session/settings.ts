import { forgetStoredOf } from '@/lib/page-storage';
import { getBridge, getState, setState } from '../state';

/** Notes which section of the settings is open. */
export const settingsShown = (section: string): void => setState({ settingsOpen: section });

/** Notes that the settings were closed, although they may still be fading out. */
export const settingsLeft = (): void => setState({ settingsOpen: null });

export const settingsRestored = (): void => setState({ settingsRestore: null });

/** Signs out. The settings are closed first, because the next sign-in would otherwise reopen them. */
export async function signOut(): Promise<void> {
  settingsLeft();
  await getBridge()?.logout();
}

/** Signs out after the account was deleted, and removes its data from this computer. */
export async function leaveDeletedAccount(): Promise<void> {
  const userId = getState().profile?.user.id;
  if (userId) forgetStoredOf(userId);
  await getBridge()
    ?.accountDeleted()
    .catch(() => {});
  await signOut();
}
