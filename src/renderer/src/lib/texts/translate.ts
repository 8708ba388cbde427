import { setKitLanguage } from 'bolm-ui/language';
import { runtimeName } from 'bolm-ui/runtime-names';
import type { Catalog } from './catalog';

export type Lang = 'de' | 'en';
export type Variables = Record<string, string | number | null | undefined>;

let lang: Lang = 'de';
let catalog: Catalog = { de: {}, en: {} };
const onWindows = /windows/i.test(globalThis.navigator?.userAgent ?? '');

/** The catalog is large and loads beside the page's code: it is handed over before anything is shown. */
export function provideTexts(texts: Catalog): void {
  catalog = texts;
}

export const currentLang = (): Lang => lang;

/** German speaks to everyone who doesn't read English. */
export function setLanguage(locale: string | null | undefined): void {
  lang = locale?.toLowerCase().startsWith('en') ? 'en' : 'de';
  setKitLanguage(lang);
  document.documentElement.lang = lang;
}

/** As `translate`, with the marks of navigation paths (`[[Settings → Security]]`) left in. */
export function lookupText(key: string, variables?: Variables, windows = onWindows): string {
  const variant = `${key}@win`;
  const wanted = windows && Object.hasOwn(catalog.de, variant) ? variant : key;
  const text = own(catalog[lang], wanted) ?? own(catalog.de, wanted) ?? wanted;
  return variables ? filled(text, variables) : text;
}

/** The page's text for a key. A missing text shows as its key, so that someone notices. */
export function translate(key: string, variables?: Variables): string {
  const text = lookupText(key, variables);
  return text.includes('[[') ? text.replace(/\[\[([^\]]+)\]\]/g, '$1') : text;
}

const own = (texts: Record<string, string>, key: string) =>
  Object.hasOwn(texts, key) ? texts[key] : undefined;

/** In one pass, so that braces and dollar signs inside a value stay what they are. */
const filled = (text: string, variables: Variables) =>
  text.replace(/\{(\w+)\}/g, (mark, name) =>
    Object.hasOwn(variables, name) && variables[name] != null ? String(variables[name]) : mark,
  );

export const agentStateLabel = (state: string): string => translate(`state.${state}`);

export const runtimeRunsLabel = (runtime: string | null | undefined): string =>
  translate('runtime.runs', { name: runtimeName(runtime) });
