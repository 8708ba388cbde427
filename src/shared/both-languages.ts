export type Lang = 'de' | 'en';

export type BothLanguages = readonly [german: string, english: string];

/** Returns English for English locales, and German for all others. */
export const langOf = (locale: string | null | undefined): Lang =>
  locale?.toLowerCase().startsWith('en') ? 'en' : 'de';

export const inLang = (lang: Lang, [german, english]: BothLanguages): string =>
  lang === 'en' ? english : german;

/** Fills `{name}` in one pass, so braces inside a value stay as they are. A missing value leaves its placeholder. */
export function fillText(text: string, vars: Record<string, unknown>): string {
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(vars, name) ? String(vars[name] ?? placeholder) : placeholder,
  );
}

/** Returns a function that looks up a text in the table and fills it. */
export const textsOf =
  <Key extends string>(texts: Record<Key, BothLanguages>) =>
  (lang: Lang, key: Key, vars: Record<string, unknown> = {}): string =>
    fillText(inLang(lang, texts[key]), vars);
