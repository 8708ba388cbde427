import { getApi } from '@/store/state';

const VOICE_PREVIEW_CACHE_MAX = 40;

/** The requests themselves: who asks while one is under way waits for the same. */
const previews = new Map<string, Promise<ArrayBuffer>>();

/** The sound of a voice saying a line. Its bytes are shared: decode a copy. */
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
