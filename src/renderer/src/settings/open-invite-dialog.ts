import { openSettings } from '@/ui/window-events';

// The page of the members may only be on its way when the dialog is asked for.
let pending = false;
const listeners = new Set<() => void>();

export function openInviteDialog(): void {
  pending = true;
  for (const listener of listeners) listener();
  openSettings('members');
}

export function takeInviteRequest(): boolean {
  const asked = pending;
  pending = false;
  return asked;
}

export function onInviteRequest(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
