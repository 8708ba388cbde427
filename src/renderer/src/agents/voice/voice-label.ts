/** Voices are called by their id. */
export const voiceLabel = (voice: string): string => voice.charAt(0).toUpperCase() + voice.slice(1);
