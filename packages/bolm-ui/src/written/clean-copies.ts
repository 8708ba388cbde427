import { readWritten } from './written';

/** The browser would copy the page's looks along, such as its dark ground. */
export function keepCopiesClean(): void {
  document.addEventListener('copy', (event) => {
    const marked = getSelection();
    const inField =
      event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
    if (event.defaultPrevented || inField || !marked?.rangeCount || marked.isCollapsed) return;
    const { text, html } = readWritten(marked.getRangeAt(0));
    if (!text) return;
    event.preventDefault();
    event.clipboardData?.setData('text/plain', text);
    if (html) event.clipboardData?.setData('text/html', html);
  });
}
