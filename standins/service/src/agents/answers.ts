/*
 * Turns a question into a prepared reply without keeping any state. Two sets of regular
 * expressions are tried on the text: one settles the language, the other the kind of reply, and
 * together they select an entry from the tables. Thought and tool call depend on the language
 * alone. The caller passes in the counter that rotates the general replies, and later acts on the
 * kind, for example by attaching a file or asking for approval.
 */
import type { MessageMeta } from '@/lib/records/messages';
import type { Lang } from '../world/types';

type Act = 'talk' | 'table' | 'code' | 'file' | 'draft' | 'approval' | 'fail';

/**
 * The worker replaces `text` when an approval isn't granted, which leaves the tables untouched
 * because `answer` builds a new object each time. The nested `tool` is shared with the `work`
 * table, so it must not be changed in place.
 */
export interface Line {
  act: Act;
  /** The first step that the person sees while the agent is working. The second one is the tool call. */
  thought: string;
  tool: { name: string; title: string; result: string };
  text: string;
  /** Turns the message into a card. */
  meta?: MessageMeta;
}

/**
 * The first matching entry wins, so the order is a ranking: "Draft a list as a file" becomes a
 * draft, although the patterns for files and tables match too. Patterns without \b also match
 * inside longer words, as `liste` does in "Preisliste".
 */
const WORDS: [Act, RegExp][] = [
  ['approval', /freigabe|erlaub|rechner|screenshot|approv|permission/i],
  ['draft', /entwurf|\bmail\b|\bdraft\b|e-mail/i],
  ['fail', /fehler|scheiter|\bfail/i],
  ['file', /datei|csv|export|\bfile\b/i],
  ['code', /code|skript|script|funktion|function/i],
  ['table', /tabelle|liste|übersicht|\btable\b|\blist\b|overview/i],
];

const german = /\b(der|die|das|und|bitte|kannst|ist|nicht|ich|wir|wie|was|mal|ein|eine)\b|[äöüß]/i;
const english = /\b(the|and|please|can|is|not|we|how|what|you|an?)\b/i;

/** Returns the language of the question, or `usual` if it isn't clear. */
function languageOf(text: string, usual: Lang): Lang {
  const de = german.test(text);
  // Equal results mean that both patterns matched or neither did. "What was that?" hits `was` in
  // one and `what` in the other, so it gets `usual`, as does an empty question.
  return de === english.test(text) ? usual : de ? 'de' : 'en';
}

const actFor = (text: string): Act => WORDS.find(([, words]) => words.test(text))?.[0] ?? 'talk';

/**
 * The last text of each language is also the reply when there is no question, so new texts belong
 * before it.
 */
const talk: Record<Lang, string[]> = {
  de: [
    'Mach ich. Ich habe kurz nachgesehen: Es spricht nichts dagegen, ich setze es **heute noch** um und melde mich, sobald es steht.',
    'Gute Frage. Kurz gesagt: **ja**. Zwei Dinge würde ich vorher klären:\n\n1. Wer schaut am Ende noch einmal drüber?\n2. Reicht bis Freitag?',
    'Ist notiert. Ich fange mit dem Wichtigsten an und halte dich hier auf dem Laufenden.',
    'Habe ich geprüft. Alles sieht gut aus, nur eine Kleinigkeit war offen, die habe ich gleich mit erledigt.',
  ],
  en: [
    'Will do. I had a quick look and nothing speaks against it, so I’ll get it done **today** and tell you when it’s finished.',
    'Good question. In short: **yes**. Two things I’d settle first:\n\n1. Who has a last look at it?\n2. Is Friday soon enough?',
    'Noted. I’ll start with the most important part and keep you posted here.',
    'Checked. Everything looks good; one small thing was still open, so I took care of it right away.',
  ],
};

/**
 * A failed run ends without a message, so the worker never posts the entry for `fail`. It is there
 * because the type demands one for each act except `talk`.
 */
const fixed: Record<Exclude<Act, 'talk'>, Record<Lang, string>> = {
  table: {
    de: 'Hier ist der Stand:\n\n| Aufgabe | Wer | Bis |\n|---|---|---:|\n| Muster verschicken | Hannah | Mi |\n| Preise prüfen | Bruno | Do |\n| Texte freigeben | Mira | Fr |',
    en: 'Here’s where we are:\n\n| Task | Who | By |\n|---|---|---:|\n| Book the van | Ben | Wed |\n| Check the riggers | Sofia | Thu |\n| Confirm crews | Paul | Fri |',
  },
  code: {
    de: 'So würde ich es machen:\n\n```ts\nexport function brutto(netto: number, satz = 0.19): number {\n  return Math.round(netto * (1 + satz) * 100) / 100;\n}\n```\n\nGerundet wird erst am Ende, sonst wandern die Cents.',
    en: 'This is how I’d do it:\n\n```ts\nexport function split(total: number, people: number): number {\n  return Math.ceil((total / people) * 100) / 100;\n}\n```\n\nRounding up keeps the kitty from running dry.',
  },
  file: {
    de: 'Bitte sehr, die Zahlen als CSV. Dezimaltrenner ist das Komma, damit sie sich ohne Umweg öffnen lassen.',
    en: 'Here you go, the numbers as CSV.',
  },
  draft: {
    de: 'Ich habe etwas vorbereitet. Passt das so?',
    en: 'I’ve prepared something. Does this work for you?',
  },
  approval: {
    de: 'Danke! Ich habe nachgesehen und alles gefunden, was ich brauche.',
    en: 'Thank you! I had a look and found everything I need.',
  },
  fail: { de: '', en: '' },
};

const work: Record<Lang, Pick<Line, 'thought' | 'tool'>> = {
  de: {
    thought: 'Ich sehe mir erst an, was dazu schon besprochen wurde.',
    tool: { name: 'search_messages', title: 'Verlauf durchsuchen', result: '4 passende Nachrichten' },
  },
  en: {
    thought: 'First I’ll check what has been said about this before.',
    tool: { name: 'search_messages', title: 'Search the conversation', result: '4 matching messages' },
  },
};

/**
 * Chooses an agent's answer. `turn` varies the general answers, so that two questions in a row get different ones.
 * Without a question (after a hand-over or a retry), the agent says that it has done its part.
 */
export function answer(question: string, usual: Lang, turn: number): Line {
  const lang = languageOf(question, usual);
  const act = actFor(question);
  // With four texts, turn 5 gives 5 % 4 = 1, the second one. An empty question matches no pattern,
  // so it lands in `talk` and takes the last text through index -1.
  const text = act === 'talk' ? talk[lang].at(question ? turn % talk[lang].length : -1)! : fixed[act][lang];
  return { act, text, ...work[lang] };
}
