/*
 * Chooses the words after an agent's name: a changing verb while it thinks, otherwise its sentence
 * or the detail of its work. The result depends only on the arguments, so the caller's clock
 * drives the change.
 */
import type { RunTrace } from 'bolm-ui/runs/trace';
import type { Lang } from '@/lib/texts/translate';
import type { ActivityLine } from './activity-model';

const VERBS: Record<Lang, readonly string[]> = {
  de: ['Grübelt', 'Tüftelt', 'Sinniert', 'Brütet', 'Überlegt', 'Kombiniert', 'Werkelt'],
  en: ['Pondering', 'Tinkering', 'Mulling', 'Brewing', 'Thinking', 'Puzzling', 'Crafting'],
};
const VERB_MS = 4000;
/**
 * A run can wait while its phase is still thinking; its sentence must then win over the verb.
 */
const WAITS = /^(wartet|waits|waiting)\b/i;

const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
const plain = (text: string) => text.replace(/…$/, '').trim();

export const isThinking = ({ phase }: Pick<RunTrace, 'phase'>): boolean =>
  phase === 'thinking' || phase === 'starting';

/** Returns the text after an agent's name. A thinking agent's verb changes with time, and differs between agents. */
export function activityWords(
  { run, sentence, detail }: Pick<ActivityLine, 'run' | 'sentence' | 'detail'>,
  now: number,
  language: Lang,
): string {
  if (isThinking(run) && !WAITS.test(sentence)) {
    const offset = [...run.agentId].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
    const verbs = VERBS[language];
    return `${verbs[(Math.floor(now / VERB_MS) + offset) % verbs.length]}…`;
  }
  if (detail === undefined || run.phase === 'waiting') return capital(plain(sentence));
  // Sets the first word apart: "sucht Verlauf…" becomes "Sucht… Verlauf". A single word such as
  // "liest" becomes "Liest…".
  const [verb = '', ...rest] = plain(detail).split(/\s+/);
  return `${capital(verb)}… ${rest.join(' ').replace(/^· /, '')}`.trim();
}
