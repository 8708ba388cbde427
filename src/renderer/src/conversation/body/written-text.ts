import { type Written, writtenIn } from 'bolm-ui/written/written';
import type { Message } from '@/lib/records/messages';
import { bodyCardOf } from './body-cards';

/** Neither cards nor notes: nobody wrote those. */
const WRITTEN =
  ':scope > .md, :scope > .msg-unheard > .md, :scope > .question-card > .bw-question-text > .md';
/** Draws another piece of a very long text. */
const MORE = ':scope > .bw-expand, :scope > .msg-unheard > .bw-expand';

/** The words of a message as they are shown, or those of the card that stands in their place. */
export function writtenText(message: Message, body: HTMLElement): Written {
  const card = bodyCardOf(message, { answeredInChat: false });
  const shown = body.querySelector(MORE) ? [] : [...body.querySelectorAll(WRITTEN)].map(writtenIn);
  const join = (part: keyof Written, between: string) =>
    shown
      .map((each) => each[part])
      .filter(Boolean)
      .join(between);
  const fileNames = (message.attachments ?? []).map(({ name }) => name).join('\n');
  const cardWords = card && !card.withText ? card.words : undefined;
  const words = [join('text', '\n\n'), cardWords].filter(Boolean).join('\n');
  return { text: words || message.content || fileNames, html: cardWords ? '' : join('html', '') };
}
