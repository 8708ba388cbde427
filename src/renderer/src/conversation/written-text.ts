import { type Written, writtenIn } from 'bolm-ui/written/written';
import type { Message } from '@/lib/records/messages';
import { bodyCardOf } from './body-cards';

/** Neither cards nor notes: nobody wrote those. */
const WRITTEN = ':scope > .md, :scope > .msg-unheard > .md';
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
  const text = (!card?.withText && card?.words) || join('text', '\n\n') || message.content || fileNames;
  return { text, html: join('html', '') };
}
