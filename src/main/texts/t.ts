import { fillText } from '@shared/fill-text';
import { app } from 'electron';
import { catalog } from './catalog';

/** Read on every call: before the host is ready there is no locale, and German holds until then. */
export function isEnglish(): boolean {
  try {
    return app.getLocale().toLowerCase().startsWith('en');
  } catch {
    return false;
  }
}

export function t(key: keyof typeof catalog, vars?: Record<string, unknown>): string {
  const text = catalog[key][isEnglish() ? 1 : 0];
  return vars ? fillText(text, vars) : text;
}
