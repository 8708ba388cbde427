const listeners = new Set<() => void>();

/** The service has just refused the organisation that the page works in. */
export function fireOrgForbidden(): void {
  for (const listener of listeners) {
    try {
      listener();
    } catch (error) {
      console.error('[bolm] org-forbidden listener', error);
    }
  }
}

export function onOrgForbidden(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
