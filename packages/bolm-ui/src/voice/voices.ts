export interface Voice {
  id: string;
  name: string;
  /** The only language that the voice speaks. Without it, the voice speaks all of them. */
  language?: string;
}

/** Returns the voices that speak a language. The voice that the person has chosen is always included. */
export function voicesFor(voices: readonly Voice[], language: string, own: string | null): Voice[] {
  const offered = voices.filter(
    (voice) => !voice.language || voice.language === language || voice.id === own,
  );
  if (!own || offered.some((voice) => voice.id === own)) return offered;
  return [{ id: own, name: own.charAt(0).toUpperCase() + own.slice(1) }, ...offered];
}

export const voicePreviewKey = (voice: string, language: string, line: string): string =>
  JSON.stringify([voice, language, line]);
