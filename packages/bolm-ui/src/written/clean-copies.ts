import { readWritten } from './written';

/** A triple click marks up to the next words. What stands before these, such as the box of a task, isn't meant. */
function endWithWords(range: Range): Range {
  const own = range.cloneRange();
  const texts = document.createTreeWalker(range.commonAncestorContainer, NodeFilter.SHOW_TEXT);
  for (let text = texts.lastChild() as Text | null; text; text = texts.previousNode() as Text | null) {
    const end = text === range.endContainer ? range.endOffset : text.length;
    if (!end || !range.intersectsNode(text)) continue;
    if (getComputedStyle(text.parentElement!).userSelect === 'none') continue;
    own.setEnd(text, end);
    break;
  }
  return own;
}

/** The browser would copy the page's looks along, such as its dark ground. */
export function keepCopiesClean(): void {
  document.addEventListener('copy', (event) => {
    const marked = getSelection();
    const inField =
      event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
    if (event.defaultPrevented || inField || !marked?.rangeCount || marked.isCollapsed) return;
    const { text, html } = readWritten(endWithWords(marked.getRangeAt(0)));
    if (!text) return;
    event.preventDefault();
    event.clipboardData?.setData('text/plain', text);
    if (html) event.clipboardData?.setData('text/html', html);
  });
}
