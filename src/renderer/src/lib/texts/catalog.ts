import type { Lang } from '@shared/both-languages';

type Table = Record<string, string>;

export type Keys<Texts extends Record<Lang, object>> = Record<keyof Texts['de'] & string, string>;

/** Every text's key: each file of texts adds its own, so that a misspelt one fails the type check. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the files of texts
export interface Texts {}
export type TextKey = keyof Texts;

const tables: Record<Lang, Table> = { de: {}, en: {} };

/** The texts of one screen. Both languages come with its code: one of them alone would cost another request. */
export function defineTexts<Key extends string>(texts: Record<Lang, Record<Key, string>>) {
  Object.assign(tables.de, texts.de);
  Object.assign(tables.en, texts.en);
  return texts;
}

export const textIn = (lang: Lang, key: string): string | undefined =>
  Object.hasOwn(tables[lang], key) ? tables[lang][key] : undefined;
