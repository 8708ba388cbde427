import type { ReactNode } from 'react';
import { lookupText, type TextKey, type Variables } from '@/lib/texts/translate';

/** Translates a text and shows its parts in double square brackets, such as the path to a setting, in bold. */
export function translateRich(key: TextKey, variables?: Variables): ReactNode[] {
  return lookupText(key, variables)
    .split(/\[\[([^\]]+)\]\]/)
    .map((part, at) => (at % 2 ? <b key={at}>{part}</b> : part));
}
