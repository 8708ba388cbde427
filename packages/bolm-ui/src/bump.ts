import { Listeners } from './listeners';

const listeners = new Listeners('bump');

/** Called when the person returns to the window, events were missed or the clock was wrong: views then update times. */
export const bump = (): void => listeners.tell();

export const onBump = listeners.subscribe;
