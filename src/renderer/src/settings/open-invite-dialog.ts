import { openSettings } from '@/ui/window-events';

// The members page may still be loading when another view requests the invitation dialog.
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
