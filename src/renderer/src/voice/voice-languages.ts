/** The languages in which people and agents can speak. */
export const VOICE_LANGUAGES = ['de', 'en', 'fr', 'es', 'it', 'pt', 'nl'] as const;
export type VoiceLanguage = (typeof VOICE_LANGUAGES)[number];

/** Returns the voice language for a locale tag such as "de-AT", or null if it isn't supported. */
export function voiceLanguage(tag: unknown): VoiceLanguage | null {
  if (typeof tag !== 'string') return null;
  const [base] = tag.trim().toLowerCase().split(/[-_]/);
  return VOICE_LANGUAGES.find((language) => language === base) ?? null;
}
