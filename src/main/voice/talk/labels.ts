import { inLang } from '@shared/both-languages';
import { isEnglish, lang } from '../../texts/t';
import { talkKey } from './keys';
import { PLATFORM_KEYS, talk } from './state';

const key = () => talkKey(talk.settings.key, PLATFORM_KEYS);
/** Returns the name of the talk key within a sentence. */
export const keyShort = (): string => inLang(lang(), key().short);
export const keyLabel = (): string => inLang(lang(), key().label);

/** Returns the name of the shortcut that replaces holding the talk key. */
export function toggleLabel(form: 'short' | 'long'): string {
  if (PLATFORM_KEYS === 'darwin') return isEnglish() ? '⌘⇧Space' : '⌘⇧Leertaste';
  if (isEnglish()) return 'Ctrl+Shift+Space';
  return form === 'short' ? 'Strg+⇧+Leertaste' : 'Strg+Umschalt+Leertaste';
}
