const LIT_MS = 1600;

function isInSight(row: HTMLElement): boolean {
  const box = row.closest('[data-scroll-box]')?.getBoundingClientRect();
  const { top, bottom } = row.getBoundingClientRect();
  return box !== undefined && top < box.bottom && bottom > box.top;
}

/** Brings a message into sight and lets it light up. */
export function showMessage(row: HTMLElement | null): void {
  if (!row) return;
  // Rows that nobody has seen yet count as short ones: the way past them would end somewhere else.
  const list = row.closest('.msg-stream');
  const drawWhole = () => list?.toggleAttribute('data-whole', list.querySelector('.flash') !== null);
  row.classList.remove('flash');
  // Reading a size makes the browser notice that the class was gone, so that it plays anew.
  void row.offsetWidth;
  row.classList.add('flash');
  const height = list?.scrollHeight;
  drawWhole();
  // Older rows that come in above end a smooth scroll on its way, and so does a list that gets its true height.
  const smooth =
    list?.scrollHeight === height &&
    isInSight(row) &&
    !matchMedia('(prefers-reduced-motion: reduce)').matches;
  row.scrollIntoView({ block: 'center', behavior: smooth ? 'smooth' : 'auto' });
  setTimeout(() => {
    row.classList.remove('flash');
    drawWhole();
  }, LIT_MS);
}
