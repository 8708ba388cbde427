import { inLang } from '@shared/both-languages';
import { lang } from './texts';

/**
 * Why an agent's request was refused or failed. `message` is for the agent, in German. The person reads `english` or
 * `german`, which leave out instructions for agents; `german` may be omitted if it would equal `message`.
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

/** Makes a refusal from a text that exists in one language only, such as an error message of the system. */
export const inOneLanguage = (text: string): Refusal => new Refusal(text, text);

/** Turns whatever a tool has thrown into a refusal. */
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
