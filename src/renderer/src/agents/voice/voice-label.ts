/** Returns the name of a voice: its id with a capital letter. */
export const voiceLabel = (voice: string): string => voice.charAt(0).toUpperCase() + voice.slice(1);
