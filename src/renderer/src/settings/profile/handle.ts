import type { TextKey } from '@/lib/texts/translate';

const HANDLE_PATTERN = /^[a-z0-9][a-z0-9-]{0,30}[a-z0-9]$/;
export const HANDLE_MAX = 32;

export const cleanHandle = (typed: string): string =>
  typed
    .toLowerCase()
    .replace(/^@/, '')
    .replace(/[^a-z0-9-]/g, '');

/** Returns the text that explains what is wrong with a handle, or null if it is valid. */
export function handleError(handle: string, agentSlugs: ReadonlySet<string>): TextKey | null {
  if (handle === '') return null;
  if (handle.length < 2) return 'handle.tooShort';
  if (handle.length > HANDLE_MAX) return 'handle.tooLong';
  if (!HANDLE_PATTERN.test(handle)) return 'handle.chars';
  return agentSlugs.has(handle) ? 'handle.agentClash' : null;
}
