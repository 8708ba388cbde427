import { getApi } from '@/store/state';

const VOICE_PREVIEW_CACHE_MAX = 40;

/** The cached requests by key. Even one that is still running is shared. */
const previews = new Map<string, Promise<ArrayBuffer>>();

/** Returns the audio of a voice saying a line. The bytes are shared, so decode a copy. */
export function fetchVoicePreview(
  key: string,
  line: string,
  voice: string,
  language: string,
): Promise<ArrayBuffer> {
  const known = previews.get(key);
  if (known) return known;
  const request = getApi()!.speak(line, voice, language);
  previews.set(key, request);
  request.catch(() => {
    if (previews.get(key) === request) previews.delete(key);
  });
  if (previews.size > VOICE_PREVIEW_CACHE_MAX) previews.delete(previews.keys().next().value!);
  return request;
}
