import { translate } from '@/lib/texts/translate';
import { toastUncopied } from './toast-uncopied';

/** Returns a button for a toast, with which the person can copy a text that they would otherwise lose. */
export function offerCopy(text: string) {
  if (!text) return undefined;
  const copy = () => navigator.clipboard.writeText(text).catch(() => toastUncopied(text));
  return { label: translate('edit.copy'), onClick: () => void copy() };
}
