import { Listeners } from 'bolm-ui/listeners';

const listeners = new Listeners('org-forbidden');

/** Reports that the service has refused access to the current organisation. */
export function fireOrgForbidden(): void {
  listeners.notify();
}

export const onOrgForbidden = listeners.subscribe;
