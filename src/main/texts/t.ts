import { type Lang, langOf, textsOf } from '@shared/both-languages';
import { app } from 'electron';
import { catalog } from './catalog';

/** Reads the locale on every call, because Electron has none until it is ready. Until then, German is used. */
export function lang(): Lang {
  try {
    return langOf(app.getLocale());
  } catch {
    return 'de';
  }
}

export const isEnglish = (): boolean => lang() === 'en';

const textIn = textsOf(catalog);

export const t = (key: keyof typeof catalog, vars?: Record<string, unknown>): string =>
  textIn(lang(), key, vars);
