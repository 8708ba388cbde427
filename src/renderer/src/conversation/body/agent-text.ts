import type { Message } from '@/lib/records/messages';

/** Matches the notes that some models write to themselves before the answer. */
const OWN_NOTES = /^\s*<(thinking|thought|reasoning|scratchpad)>[\s\S]*?<\/\1>\s*/i;

export function withoutOwnNotes(message: Message): Message {
  if (message.author.type !== 'agent' || !message.content.includes('<')) return message;
  const content = message.content.replace(OWN_NOTES, '');
  // A message with nothing but notes shows them: that is better than an empty answer.
  return content === message.content || !content.trim() ? message : { ...message, content };
}

const SOUND = /[\p{L}\p{N}]/u;

/**
 * Returns where the part of an answer ends that the person heard before they interrupted it, or null if the heard text
 * isn't the beginning of the answer. Compares only letters and digits, since speech has no punctuation.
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
  // Includes the punctuation right after the last word.
  return index + (/^[^\s\p{L}\p{N}]*/u.exec(content.slice(index))?.[0].length ?? 0);
}
