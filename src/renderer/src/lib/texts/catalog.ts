export type Lang = 'de' | 'en';

type Table = Record<string, string>;
type Load = () => Promise<{ default: Table }>;

export type Keys<Texts extends Record<Lang, object>> = Record<keyof Texts['de'] & string, string>;

/** Every text's key: each file of texts adds its own, so that a misspelt one fails the type check. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the files of texts
export interface Texts {}
export type TextKey = keyof Texts;

const tables: Record<Lang, Table> = { de: {}, en: {} };
const expected = new Set<Record<Lang, Load>>();

/** The texts of one screen, in both languages. */
export function defineTexts<Key extends string>(texts: Record<Lang, Record<Key, string>>) {
  Object.assign(tables.de, texts.de);
  Object.assign(tables.en, texts.en);
  return texts;
}

/** What the build makes of `defineTexts`, so that only one language is loaded (`scripts/split-texts.ts`). */
export const expectTexts = (languages: Record<Lang, Load>): void => void expected.add(languages);

/** Brings the texts of all code that has been loaded. One that failed is asked for again the next time. */
export async function loadTexts(lang: Lang): Promise<void> {
  const load = async (languages: Record<Lang, Load>) => {
    Object.assign(tables[lang], (await languages[lang]()).default);
    expected.delete(languages);
  };
  await Promise.all([...expected].map(load));
}

export const textIn = (lang: Lang, key: string): string | undefined =>
  Object.hasOwn(tables[lang], key) ? tables[lang][key] : undefined;
