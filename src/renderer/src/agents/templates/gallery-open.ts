/*
 * Holds in module state whether the template gallery is open, and tells subscribed components
 * about each call that sets it.
 */
import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';

let open = false;
const listeners = new Listeners('agent gallery');

export function setTemplateGalleryOpen(next: boolean): void {
  open = next;
  listeners.notify();
}

export const useTemplateGalleryOpen = () => useSyncExternalStore(listeners.subscribe, () => open);
