import { isEnglish } from '../../texts/t';
import { talkKey } from './keys';
import { PLATFORM_KEYS, talk } from './state';

export const lang = (): 'de' | 'en' => (isEnglish() ? 'en' : 'de');

const key = () => talkKey(talk.settings.key, PLATFORM_KEYS);
/** Within a sentence. */
export const keyShort = (): string => key().short[isEnglish() ? 1 : 0];
export const keyLabel = (): string => key().label[isEnglish() ? 1 : 0];

/** The shortcut that stands in for a held key. */
export function toggleLabel(form: 'short' | 'long'): string {
  if (PLATFORM_KEYS === 'darwin') return isEnglish() ? '⌘⇧Space' : '⌘⇧Leertaste';
  if (isEnglish()) return 'Ctrl+Shift+Space';
  return form === 'short' ? 'Strg+⇧+Leertaste' : 'Strg+Umschalt+Leertaste';
}
