/*
 * Chooses wording by operating system, for the unlock method and for the suggested name of a
 * passkey.
 */
import { currentLang, translate } from '@/lib/texts/translate';
import { getPlatformConfig } from '@/store/state';

const platform = () => getPlatformConfig()?.platform;

/** Returns how the person confirms a passkey on this computer. */
export function unlockMethodLabel(): string {
  if (platform() === 'darwin') return translate('s1.sec.methodMac');
  return translate(platform() === 'win32' ? 's1.sec.methodWin' : 's1.sec.methodOther');
}

const SYSTEMS: Record<string, string> = { win32: 'Windows', linux: 'Linux' };

export function defaultPasskeyName(): string {
  const system = SYSTEMS[platform() ?? ''];
  // On win32 this gives "Windows PC" in English and "Windows-PC" in other languages; a platform
  // that SYSTEMS lacks gives "Mac".
  const device = system ? `${system}${currentLang() === 'en' ? ' ' : '-'}PC` : 'Mac';
  return translate('security.passkeyDevice', { device });
}
