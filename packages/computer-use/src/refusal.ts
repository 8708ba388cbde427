import { inLang } from '@shared/both-languages';
import { lang } from './texts';

/**
 * Why an agent doesn't get what it asked for, or a part of that. Agents are told in German. The person reads it in their
 * own language, without what only concerns the agent; `german` is left out where both read the same.
 */
export class Refusal extends Error {
  constructor(
    forAgent: string,
    readonly english: string,
    readonly german = forAgent.replaceAll(' -- ', ' – '),
  ) {
    super(forAgent);
  }
}

/** What has one text for everybody, such as a failure of the system. */
export const inOneLanguage = (text: string): Refusal => new Refusal(text, text);

/** Whatever a tool has failed with. */
export const asRefusal = (failure: unknown): Refusal =>
  failure instanceof Refusal
    ? failure
    : inOneLanguage((failure as { message?: string } | null)?.message || String(failure));

export const forPerson = ({ german, english }: Refusal): string => inLang(lang(), [german, english]);

export const blocked = ({ message, english, german }: Refusal): Refusal =>
  new Refusal(`Gesperrt: ${message}`, `Blocked: ${english}`, `Gesperrt: ${german}`);

export const missing = (name: string): Refusal => new Refusal(`${name} fehlt`, `${name} is missing`);

export const noFile = (path: string): Refusal =>
  new Refusal(`${path} ist keine Datei.`, `${path} is no file.`);

export const NOT_SIGNED_IN = new Refusal('Nicht angemeldet.', 'Not signed in.');
