import { translate } from '@/lib/texts/translate';
import { toastUncopied } from './toast-uncopied';

/** For a toast: what the person has written goes with its place, and they can take it along. */
export function offerCopy(text: string) {
  if (!text) return undefined;
  const copy = () => navigator.clipboard.writeText(text).catch(() => toastUncopied(text));
  return { label: translate('edit.copy'), onClick: () => void copy() };
}
