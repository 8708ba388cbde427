import { LINK, PICTURE } from '@shared/voice/links';

/** Chat text as it can be spoken, and where it can be cut. */

const SPEAK_TEXT_LIMIT = 1200;
const TITLE_LIMIT = 48;

const STEPS: [pattern: RegExp, replacement: string][] = [
  // Code that is still being written has no end yet.
  [/```[\s\S]*?(?:```|$)/g, ' '],
  [/`([^`]*)`/g, '$1'],
  [PICTURE, ' '],
  [LINK, '$1'],
  [/https?:\/\/\S+/gi, ' '],
  [/^#{1,6} +/gm, ''],
  [/^[ \t]*(?:[-*•]|\d+\.)[ \t]+/gm, ''],
  [/\*\*|__|\*|~~/g, ''],
  // Of a table, the line below its head.
  [/^[ \t]*(?:\|[ \t]*)?:?-+:?[ \t]*(?:\|[ \t:|-]*)?$/gm, ' '],
  [/\|/g, ' '],
  [/\s+/g, ' '],
];

export function speechText(text: string, limit = SPEAK_TEXT_LIMIT): string {
  const spoken = STEPS.reduce((rest, [pattern, by]) => rest.replace(pattern, by), text).trim();
  if (spoken.length <= limit) return spoken;
  const cut = spoken.slice(0, limit);
  const end = Math.max(...['. ', '! ', '? '].map((mark) => cut.lastIndexOf(mark)));
  return end > limit / 2 ? cut.slice(0, end + 1) : `${cut.trimEnd()} …`;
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
const PIECES = /(?:[^.!?…]|[.!?…](?=[\p{L}\p{N}]))+(?:[.!?…]+["»“)\]]*)?|[.!?…]+["»“)\]]*/gu;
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
