import { powerMonitor } from 'electron';
import { getPermissions, setPermissions } from '../policy/permissions';
import { isScreenLocked, setScreenLocked } from '../policy/screen-lock';

interface Presence {
  /**
   * Called when the computer sleeps, and when its screen is locked and agents aren't allowed to work then: nobody sees
   * what agents do on a locked computer, and they could click the lock screen.
   */
  leave(): void;
  comeBack(): void;
  refresh(): void;
}

let asleep = false;

export function followPower({ leave, comeBack, refresh }: Presence): void {
  powerMonitor.on('suspend', () => {
    asleep = true;
    leave();
  });
  powerMonitor.on('resume', () => {
    asleep = false;
    if (!isScreenLocked() || getPermissions().workWhenLocked) comeBack();
  });
  powerMonitor.on('lock-screen', () => {
    setScreenLocked(true);
    if (getPermissions().workWhenLocked) refresh();
    else leave();
  });
  powerMonitor.on('unlock-screen', () => {
    setScreenLocked(false);
    if (asleep) return;
    comeBack();
    refresh();
  });
}

/** Stores whether agents may work while the screen is locked. If it is locked now, this takes effect immediately. */
export function changeWorkWhenLocked(on: boolean, { leave, comeBack }: Presence): boolean {
  const before = getPermissions().workWhenLocked;
  const { workWhenLocked } = setPermissions({ workWhenLocked: on });
  if (workWhenLocked !== before && isScreenLocked() && !asleep) workWhenLocked ? comeBack() : leave();
  return workWhenLocked;
}
