import { markRemover } from '@shared/without-marks';

const withoutMarks = markRemover(' [Code] ', '$1');

/** Far more than is shown anywhere. What lies behind is not searched either: every message is converted for that. */
const LONGEST = 20_000;

/** One line of plain text, for notifications and result lines. */
export const markdownToPlainText = (markdown: string): string => withoutMarks(markdown.slice(0, LONGEST));

/** Messages are replaced when they change, so each one is turned into plain text once. */
const known = new WeakMap<{ content: string }, string>();

export function plainTextOf(message: { content: string }): string {
  let text = known.get(message);
  if (text === undefined) {
    text = markdownToPlainText(message.content);
    known.set(message, text);
  }
  return text;
}
