import { fillText, type Lang, langOf } from '@shared/both-languages';
import { setKitLanguage } from 'bolm-ui/language';
import { runtimeName } from 'bolm-ui/runtime-names';
import { type TextKey, textIn } from './catalog';

export type { Lang, TextKey };
export type Variables = Record<string, string | number | null | undefined>;

let lang: Lang = 'de';
const onWindows = /windows/i.test(globalThis.navigator?.userAgent ?? '');

export const currentLang = (): Lang => lang;

export function setLanguage(locale: string | null | undefined): void {
  lang = langOf(locale);
  setKitLanguage(lang);
  document.documentElement.lang = lang;
}

/** Returns whether the key has a text. Keys built from a value of the service may have none, if the value is new. */
export const hasText = (key: string): key is TextKey => textIn(lang, key) !== undefined;

/** Returns the singular text if `n` is 1. Its key ends in 1, for example `steps1` for `steps` or `stepsN`. */
const singularIn = (key: string, variables: Variables | undefined): string | undefined =>
  String(variables?.n) === '1' ? textIn(lang, key.replace(/N?$/, '1')) : undefined;

/** Like `translate`, but keeps the marks of navigation paths (`[[Settings → Security]]`). */
export function lookupText(key: TextKey, variables?: Variables, windows = onWindows): string {
  const text =
    (windows ? textIn(lang, `${key}@win`) : undefined) ??
    singularIn(key, variables) ??
    textIn(lang, key) ??
    key;
  return variables ? fillText(text, variables) : text;
}

/** Returns the text for a key in the current language. */
export function translate(key: TextKey, variables?: Variables): string {
  const text = lookupText(key, variables);
  return text.includes('[[') ? text.replace(/\[\[([^\]]+)\]\]/g, '$1') : text;
}

export function agentStateLabel(state: string): string {
  const key = `state.${state}`;
  return hasText(key) ? translate(key) : key;
}

export const runtimeRunsLabel = (runtime: string | null | undefined): string =>
  translate('runtime.runs', { name: runtimeName(runtime) });
