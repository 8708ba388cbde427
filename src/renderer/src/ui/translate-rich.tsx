import type { ReactNode } from 'react';
import { lookupText, type TextKey, type Variables } from '@/lib/texts/translate';

/** A text whose parts in double square brackets, such as the way to a setting, stand out. */
export function translateRich(key: TextKey, variables?: Variables): ReactNode[] {
  return lookupText(key, variables)
    .split(/\[\[([^\]]+)\]\]/)
    .map((part, at) => (at % 2 ? <b key={at}>{part}</b> : part));
}
