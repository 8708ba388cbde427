import { Listeners } from './listeners';

const listeners = new Listeners('bump');

/** The person looks again, or events were missed: what has only grown old is read anew. */
export const bump = (): void => listeners.tell();

export const onBump = listeners.subscribe;
