const LIT_MS = 1600;

/** Brings a message into sight and lets it light up. */
export function showMessage(row: HTMLElement | null): void {
  if (!row) return;
  const calm = matchMedia('(prefers-reduced-motion: reduce)').matches;
  row.scrollIntoView({ block: 'center', behavior: calm ? 'auto' : 'smooth' });
  row.classList.remove('flash');
  // Reading a size makes the browser notice that the class was gone, so that it plays anew.
  void row.offsetWidth;
  row.classList.add('flash');
  setTimeout(() => row.classList.remove('flash'), LIT_MS);
}
