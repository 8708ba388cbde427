import { Listeners } from './listeners';

const listeners = new Listeners('bump');

/** Makes views update their times, after the person has returned, events were missed or the clock was corrected. */
export const bump = (): void => listeners.notify();

export const onBump = listeners.subscribe;
