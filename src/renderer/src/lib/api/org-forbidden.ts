import { Listeners } from 'bolm-ui/listeners';

const listeners = new Listeners('org-forbidden');

/** The service has just refused the organisation that the page works in. */
export function fireOrgForbidden(): void {
  listeners.tell();
}

export const onOrgForbidden = listeners.subscribe;
