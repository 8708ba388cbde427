/*
 * Builds the two parts of an agent's activity line, the verb and the detail beside it. Nothing is
 * stored: the changing verb follows from `now` and the agent's id, so a caller has to pass a newer
 * time to see it move. `activityDetail` takes the finished verb to avoid saying it twice.
 */
import type { Lang } from '@/lib/texts/translate';

const VERBS: Record<Lang, readonly string[]> = {
  de: ['Grübelt', 'Tüftelt', 'Sinniert', 'Brütet', 'Überlegt', 'Kombiniert', 'Werkelt'],
  en: ['Pondering', 'Tinkering', 'Mulling', 'Brewing', 'Thinking', 'Puzzling', 'Crafting'],
};
const VERB_MS = 4000;
const WAITS = /^(wartet|waits|waiting)\b/i;

const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
const plain = (text: string) => text.replace(/…$/, '').trim();

interface ThinkingRun {
  agentId: string;
  phase: string;
}

export const isThinking = ({ phase }: Pick<ThinkingRun, 'phase'>): boolean =>
  phase === 'thinking' || phase === 'starting';

/** The first word of an agent's line. Agents that think go through verbs, each from its own place. */
export function thinkingVerb(run: ThinkingRun, sentence: string, now: number, language: Lang): string {
  const text = plain(sentence);
  if (run.phase === 'waiting' || WAITS.test(text)) return capital(text);
  if (isThinking(run) || !text) {
    // Id "a1" sums to 97 + 49 = 146. At `now` 8000 the step is 2, and 148 % 7 = 1 gives
    // "Tinkering…" in English.
    const offset = [...run.agentId].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
    const verbs = VERBS[language];
    return `${verbs[(Math.floor(now / VERB_MS) + offset) % verbs.length]}…`;
  }
  return `${capital(text.split(/\s+/)[0]!)}…`;
}

/** What stands beside the verb: on what the agent works. */
export function activityDetail(run: ThinkingRun, detail: string, verb: string): string {
  if (isThinking(run) || run.phase === 'waiting') return '';
  const words = plain(detail).split(/\s+/);
  // With the verb "Reading…", the detail "reading notes" becomes "notes".
  if (words[0]?.toLowerCase() === plain(verb).toLowerCase()) words.shift();
  return words.join(' ').replace(/^· /, '');
}
