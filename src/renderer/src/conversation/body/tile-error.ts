import { isRecord } from 'bolm-ui/fields';
import { ApiError, NO_RESPONSE } from '@/lib/api/api-error';
import type { TextKey } from '@/lib/texts/translate';

const KEYS: Record<string, TextKey> = {
  already_decided: 'tile.errorDecided',
  expired: 'tile.errorExpired',
  owner_only: 'tile.errorOwner',
  invalid_input: 'tile.errorInput',
  too_fast: 'tile.errorTooFast',
  not_found: 'tile.errorGone',
  not_an_action: 'tile.errorGone',
};

/** Errors that need no text if the response contains the tile, which then shows what has happened. */
const TOLD_BY_TILE = ['already_decided', 'expired'];

/** Returns the key of the text for a failed action, and the current tile if the response contains it. */
export function tileActionError(failure: unknown): { key: TextKey | null; tile?: unknown } {
  if (!(failure instanceof ApiError)) return { key: 'tile.errorGeneric' };
  const { code = '', detail, status } = failure;
  const tile = isRecord(detail?.tile) ? detail.tile : undefined;
  if (tile && TOLD_BY_TILE.includes(code)) return { key: null, tile };
  return { key: KEYS[code] ?? (status === NO_RESPONSE ? 'tile.errorNetwork' : 'tile.errorGeneric'), tile };
}
