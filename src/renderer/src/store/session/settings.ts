import { forgetStoredOf } from '@/lib/page-storage';
import { getBridge, getState, setState } from '../state';

/** The section that lies over the work. */
export const settingsShown = (section: string): void => setState({ settingsOpen: section });

/** The person is back at their work, though the settings may still fade out. */
export const settingsLeft = (): void => setState({ settingsOpen: null });

export const settingsRestored = (): void => setState({ settingsRestore: null });

/** Out of the settings: whoever signs in again comes back to their conversations, not to the button for it. */
export async function signOut(): Promise<void> {
  settingsLeft();
  await getBridge()?.logout();
}

/** The account is deleted, and with it all that it has left on this computer. */
export async function leaveDeletedAccount(): Promise<void> {
  const userId = getState().profile?.user.id;
  if (userId) forgetStoredOf(userId);
  await getBridge()
    ?.accountDeleted()
    .catch(() => {});
  await signOut();
}
