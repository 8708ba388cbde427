import type { Lang } from '@shared/both-languages';

type Table = Record<string, string>;

export type Keys<Texts extends Record<Lang, object>> = Record<keyof Texts['de'] & string, string>;

/** The keys of all texts. Each file of texts adds its own, so that a misspelt key fails the type check. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the files of texts
export interface Texts {}
export type TextKey = keyof Texts;

const tables: Record<Lang, Table> = { de: {}, en: {} };

/** Adds the texts of one screen. Both languages are bundled with its code, which saves a separate request. */
export function defineTexts<Key extends string>(texts: Record<Lang, Record<Key, string>>) {
  Object.assign(tables.de, texts.de);
  Object.assign(tables.en, texts.en);
  return texts;
}

export const textIn = (lang: Lang, key: string): string | undefined =>
  Object.hasOwn(tables[lang], key) ? tables[lang][key] : undefined;
