/*
 * Looks up a text by its key in German or English. `textsOf` is bound to the table once, while the
 * language is read again for each text, so a change applies from the next call on. Both `lang` and
 * `t` therefore throw until `configureBolmOs` has run.
 */
import { type BothLanguages, type Lang, textsOf } from '@shared/both-languages';
import { dependencies } from './setup';

/** Texts that the person reads. Those whose name ends in `Win` are for Windows. */
const texts = {
  'os.dialogTitle': ['Zavi Bolm – Dieser Mac', 'Zavi Bolm – This Mac'],
  'os.dialogTitleWin': ['Zavi Bolm – Dieser Computer', 'Zavi Bolm – This computer'],
  'os.someAgent': ['Ein Agent', 'An agent'],
  'os.wants': ['„{agent}“ möchte {action}.', '“{agent}” wants to {action}.'],
  'os.autoDeny': [
    'Ohne Antwort wird nach {s} Sekunden abgelehnt.',
    'Without an answer it is declined after {s} seconds.',
  ],
  'os.deny': ['Ablehnen', 'Decline'],
  'os.allow': ['Erlauben', 'Allow'],
  'os.emailUnverified': ['E-Mail-Adresse noch nicht bestätigt.', 'Email address not confirmed yet.'],
  'os.connectionLost': ['Verbindung zum Server unterbrochen.', 'Connection to the server lost.'],
  'os.pollingOnly': [
    'Keine Live-Verbindung möglich. Aufträge kommen mit kurzer Verzögerung.',
    'No live connection possible. Requests arrive with a short delay.',
  ],
} as const satisfies Record<string, BothLanguages>;

export const lang = (): Lang => (dependencies().isEnglish() ? 'en' : 'de');

const textIn = textsOf(texts);

/**
 * `vars` carries the values for placeholders, such as `s` for `{s}` in 'os.autoDeny'. A key that
 * isn't in the table doesn't compile.
 */
export const t = (key: keyof typeof texts, vars?: Record<string, unknown>): string =>
  textIn(lang(), key, vars);
