import { Listeners } from './listeners';

const listeners = new Listeners('bump');

/** Updates times such as "5 minutes ago" after the person returned, events were missed or the clock was corrected. */
export const bump = (): void => listeners.notify();

export const onBump = listeners.subscribe;
