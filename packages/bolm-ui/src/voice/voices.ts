export interface Voice {
  id: string;
  name: string;
  /** Speaks only this language; none speaks all. */
  language?: string;
}

/** The voices on offer in a language, and always the one that is chosen. */
export function voicesFor(voices: readonly Voice[], language: string, own: string | null): Voice[] {
  const offered = voices.filter(
    (voice) => !voice.language || voice.language === language || voice.id === own,
  );
  if (!own || offered.some((voice) => voice.id === own)) return offered;
  return [{ id: own, name: own.charAt(0).toUpperCase() + own.slice(1) }, ...offered];
}

/** The same voice, language and words sound the same. */
export const voicePreviewKey = (voice: string, language: string, line: string): string =>
  JSON.stringify([voice, language, line]);
