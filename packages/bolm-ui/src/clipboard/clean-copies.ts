import { clipboardContentOfRange } from './clipboard-content';

/** Ends the range after its last text. A triple click also selects what follows, such as the next task's checkbox. */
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

/** Makes copies contain text and structure only. The browser would include styles, such as the dark background. */
export function keepCopiesClean(): void {
  document.addEventListener('copy', (event) => {
    const marked = getSelection();
    const inField =
      event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
    if (event.defaultPrevented || inField || !marked?.rangeCount || marked.isCollapsed) return;
    const { text, html } = clipboardContentOfRange(endWithWords(marked.getRangeAt(0)));
    if (!text) return;
    event.preventDefault();
    event.clipboardData?.setData('text/plain', text);
    if (html) event.clipboardData?.setData('text/html', html);
  });
}
