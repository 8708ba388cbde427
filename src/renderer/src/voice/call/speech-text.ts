import { LINK, PICTURE } from '@shared/voice/links';
import { shorten } from '@shared/voice/shorten';

/** Chat text as it can be spoken, and where it can be cut. */

const SPEAK_TEXT_LIMIT = 1200;
const TITLE_LIMIT = 48;

export function speechText(text: string, limit = SPEAK_TEXT_LIMIT): string {
  const spoken = text
    // Code that is still being written has no end yet.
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
    // Tables: the line below the head, and bars
    .replace(/^(?=.*--)[|:\t -]+$/gm, ' ')
    .replace(/\|/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return shorten(spoken, limit);
}

/** What a thread is called in the call's window. */
export function callTitle(text: string, limit = TITLE_LIMIT): string {
  const title = speechText(text, 400);
  if (title.length <= limit) return title;
  const cut = title.slice(0, limit);
  const space = cut.lastIndexOf(' ');
  return `${(space > limit * 0.6 ? cut.slice(0, space) : cut).trimEnd()} …`;
}

/** A mark with a letter or digit right behind it, as in 3.5, ends nothing. */
const PIECES = /(?:[^.!?…]|[.!?…](?=[\p{L}\p{N}]))+(?:[.!?…]+["»“)\]]*)*|[.!?…]+["»“)\]]*/gu;
const GOES_ON =
  /(?:(?<![\p{L}\p{N}])(?:z|d|u|o|bzw|ca|vgl|ggf|inkl|evtl|Nr|Dr|Hr|Fr|St|usw|etc|e\.g|i\.e)|\d)\.$/iu;
/** "Okay." alone sounds chopped off. */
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
