const FRESH_MS = 1600;

/** Brings a message into sight and marks it for a moment. */
export function flashMessage(messageId: string): void {
  const row = document.getElementById(`msg-${messageId}`);
  if (!row) return;
  row.scrollIntoView({ behavior: 'smooth', block: 'center' });
  row.dataset.fresh = 'true';
  setTimeout(() => delete row.dataset.fresh, FRESH_MS);
}
