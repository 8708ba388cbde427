import { inLang } from '@shared/both-languages';
import { lang } from './texts';

/**
 * Why an agent doesn't get what it asked for, or a part of that. Agents are told in German; the person may read it in
 * English, without what only concerns the agent.
 */
export class Refusal extends Error {
  constructor(
    german: string,
    readonly english: string,
  ) {
    super(german);
  }
}

/** What has one text for everybody, such as a failure of the system. */
export const inOneLanguage = (text: string): Refusal => new Refusal(text, text);

/** Whatever a tool has failed with. */
export const asRefusal = (failure: unknown): Refusal =>
  failure instanceof Refusal
    ? failure
    : inOneLanguage((failure as { message?: string } | null)?.message || String(failure));

export const forPerson = ({ message, english }: Refusal): string => inLang(lang(), [message, english]);

export const blocked = ({ message, english }: Refusal): Refusal =>
  new Refusal(`Gesperrt: ${message}`, `Blocked: ${english}`);

export const missing = (name: string): Refusal => new Refusal(`${name} fehlt`, `${name} is missing`);

export const noFile = (path: string): Refusal =>
  new Refusal(`${path} ist keine Datei.`, `${path} is no file.`);

export const NOT_SIGNED_IN = new Refusal('Nicht angemeldet.', 'Not signed in.');
