import { LINK, PICTURE } from '@shared/voice/links';
import { shorten } from '@shared/voice/shorten';

/** Turns chat text into text that can be read aloud, and splits it into sentences. */

const SPEAK_TEXT_LIMIT = 1200;
const TITLE_LIMIT = 48;

export function speechText(text: string, limit = SPEAK_TEXT_LIMIT): string {
  const spoken = text
    // A code block that is still being written has no closing fence yet.
    .replace(/```[\s\S]*?(?:```|$)/g, ' ')
    .replace(/`([^`]*)`/g, '$1')
    .replace(PICTURE, ' ')
    .replace(LINK, '$1')
    .replace(/https?:\/\/\S+/gi, ' ')
    // Quotes, headings and bullets. Numbers stay: "4. Januar" isn't the fourth item of a list.
    .replace(/^[ \t>]*>[ \t]*/gm, '')
    .replace(/^#{1,6} +/gm, '')
    .replace(/^[ \t]*[-*•][ \t]+/gm, '')
    // Emphasis. A star in 80*40 or 3 * 5 is kept.
    .replace(/\*\*|__|~~/g, '')
    .replace(/(?<![\p{L}\d])\*(?=\S)|(?<=\S)\*(?![\p{L}\d])/gu, '')
    // Tables: the line below the header, and the vertical bars.
    .replace(/^(?=.*--)[|:\t -]+$/gm, ' ')
    .replace(/\|/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return shorten(spoken, limit);
}

/** Shortens the first message of a thread to a title for the call's window. */
export function callTitle(text: string, limit = TITLE_LIMIT): string {
  const title = speechText(text, 400);
  if (title.length <= limit) return title;
  const cut = title.slice(0, limit);
  const space = cut.lastIndexOf(' ');
  return `${(space > limit * 0.6 ? cut.slice(0, space) : cut).trimEnd()} …`;
}

/** Matches one sentence. A full stop directly before a letter or digit, as in 3.5, doesn't end it. */
const PIECES = /(?:[^.!?…]|[.!?…](?=[\p{L}\p{N}]))+(?:[.!?…]+["»“)\]]*)*|[.!?…]+["»“)\]]*/gu;
const GOES_ON =
  /(?:(?<![\p{L}\p{N}])(?:z|d|u|o|bzw|ca|vgl|ggf|inkl|evtl|Nr|Dr|Hr|Fr|St|usw|etc|e\.g|i\.e)|\d)\.$/iu;
/** A first sentence with fewer characters, such as "Okay.", is joined to the next one. Alone, it sounds chopped off. */
const SHORT_OPENING = 24;
const LONGEST_SENTENCE = 220;

export function splitSentences(text: string): string[] {
  const sentences: string[] = [];
  let open = '';
  for (const [piece] of text.matchAll(PIECES)) {
    if (!piece.trim()) continue;
    open = open ? `${open} ${piece.trim()}` : piece.trim();
    if (GOES_ON.test(open) || (open.length < SHORT_OPENING && sentences.length === 0)) continue;
    sentences.push(open);
    open = '';
  }
  if (open) sentences.push(open);
  return sentences.flatMap(splitLongSentence);
}

const LATEST_CUT = 180;
const EARLIEST_CUT = 60;

function splitLongSentence(sentence: string): string[] {
  const parts: string[] = [];
  let rest = sentence;
  while (rest.length > LONGEST_SENTENCE) {
    const dash = rest.lastIndexOf(' – ', LATEST_CUT);
    const stop = Math.max(rest.lastIndexOf(', ', LATEST_CUT), rest.lastIndexOf('; ', LATEST_CUT));
    if (Math.max(dash, stop) < EARLIEST_CUT) break;
    const at = dash > stop ? dash : stop + 1;
    parts.push(rest.slice(0, at).trim());
    rest = rest.slice(at).trim();
  }
  return [...parts, rest];
}
