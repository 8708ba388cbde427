/*
 * Turns the error that a native program prints into a `Refusal` with a German and an English text.
 * `FAILURES` maps each known code to its two texts, and `helperFailure` fills in the placeholders.
 * Anything that isn't a code in the table is passed on as it is, in both languages.
 */
import { type BothLanguages, textsOf } from '@shared/both-languages';
import { inOneLanguage, Refusal } from '../refusal';

/** Texts for the error codes of the native programs. `of` is what the failure concerns, such as a key or an app. */
export const FAILURES = {
  call: ['{program}: unbekannter Aufruf', '{program}: unknown call'],
  number: ['{program}: Zahl erwartet', '{program}: a number is expected'],
  accessibility: ['Die Berechtigung „Bedienungshilfen“ fehlt.', 'macOS doesn’t allow accessibility yet.'],
  'no-pointer-event': ['Mausereignis nicht möglich', 'The pointer can’t be used'],
  'no-key-event': ['Tastenereignis nicht möglich', 'No key can be pressed'],
  'unknown-key': ['Unbekannte Taste: {of}', 'Unknown key: {of}'],
  'no-app-in-front': ['Keine App vorne', 'No app is in front'],
  'no-window-in-front': ['Kein Fenster ist vorne.', 'No window is in front.'],
  'no-window-of-process': ['Dieser Prozess hat kein Fenster: {of}', 'This process has no window: {of}'],
  'no-window-of-app': ['Kein offenes Fenster von {of}', 'No open window of {of}'],
  'kept-behind': [
    'Windows lässt das Fenster nicht nach vorne.',
    'Windows keeps the window in the background.',
  ],
  'unreadable-windows': ['Die Fenster sind nicht lesbar.', 'The windows can’t be read.'],
  'no-input': ['Windows nimmt gerade keine Eingaben an.', 'Windows takes no input right now.'],
  'pointer-held': ['Der Zeiger lässt sich gerade nicht bewegen.', 'The pointer can’t be moved right now.'],
  'not-in-start-menu': ['Nicht im Startmenü: {of}', 'Not in the Start menu: {of}'],
} as const satisfies Record<string, BothLanguages>;

const textIn = textsOf(FAILURES);
/**
 * Looks only at the table's own keys. With `in`, an error such as "toString" would count as known,
 * since every object inherits that name.
 */
const isKnown = (code: string): code is keyof typeof FAILURES => Object.hasOwn(FAILURES, code);

/**
 * For example, the error "unknown-key" with `of` "hyper" becomes "Unbekannte Taste: hyper" and
 * "Unknown key: hyper".
 */
export function helperFailure(program: string, { error, of }: { error: unknown; of?: unknown }): Refusal {
  // The value comes from parsed JSON, so it need not be a string.
  const code = String(error);
  // Errors of the system itself are texts, not codes.
  if (!isKnown(code)) return inOneLanguage(code);
  return new Refusal(textIn('de', code, { program, of }), textIn('en', code, { program, of }));
}
