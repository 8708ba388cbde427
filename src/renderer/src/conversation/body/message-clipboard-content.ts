import { type ClipboardContent, clipboardContentOf } from 'bolm-ui/clipboard/clipboard-content';
import type { Message } from '@/lib/records/messages';
import { bodyCardOf } from './body-cards';

/** Selects the message's text and the text of a question, without other cards and notes. */
const WRITTEN =
  ':scope > .md, :scope > .msg-unheard > .md, :scope > .question-card > .bw-question-text > .md';
/** Selects the button that shows more of a very long text. */
const MORE = ':scope > .bw-expand, :scope > .msg-unheard > .bw-expand';

/** Returns the text to copy from a message: as it is shown, or that of the card that replaces it. */
export function messageClipboardContent(message: Message, body: HTMLElement): ClipboardContent {
  const card = bodyCardOf(message, { answeredInChat: false });
  const shown = body.querySelector(MORE) ? [] : [...body.querySelectorAll(WRITTEN)].map(clipboardContentOf);
  const join = (part: keyof ClipboardContent, between: string) =>
    shown
      .map((each) => each[part])
      .filter(Boolean)
      .join(between);
  const fileNames = (message.attachments ?? []).map(({ name }) => name).join('\n');
  const cardWords = card && !card.withText ? card.words : undefined;
  const words = [join('text', '\n\n'), cardWords].filter(Boolean).join('\n');
  return { text: words || message.content || fileNames, html: cardWords ? '' : join('html', '') };
}
