import type { Message } from '@/lib/records/messages';

/** Some models write their notes to themselves in front of the answer. */
const OWN_NOTES = /^\s*<(thinking|thought|reasoning|scratchpad)>[\s\S]*?<\/\1>\s*/i;

export function withoutOwnNotes(message: Message): Message {
  if (message.author.type !== 'agent' || !message.content.includes('<')) return message;
  const content = message.content.replace(OWN_NOTES, '');
  // Nothing but notes: better those than an empty answer.
  return content === message.content || !content.trim() ? message : { ...message, content };
}

const SOUND = /[\p{L}\p{N}]/u;

/**
 * Where the part of an answer ends that was heard before the person cut in: letters and digits are compared,
 * since speech has no punctuation. Null when the heard text isn't the answer's beginning.
 */
export function heardEnd(content: string, heard: string): number | null {
  const sounds = [...heard.toLowerCase()].filter((letter) => SOUND.test(letter));
  let at = 0;
  let index = 0;
  for (const letter of content) {
    if (at === sounds.length) break;
    index += letter.length;
    if (!SOUND.test(letter)) continue;
    if (letter.toLowerCase() !== sounds[at]) return null;
    at += 1;
  }
  if (at < sounds.length) return null;
  // The mark that closes the word or sentence was spoken with it.
  return index + (/^[^\s\p{L}\p{N}]*/u.exec(content.slice(index))?.[0].length ?? 0);
}
