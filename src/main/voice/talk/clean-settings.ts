import type { TalkPlace, TalkSettings } from '@shared/bolm-bridge';
import { stopKey, type TalkPlatform, talkKey } from './keys';

/** With this as `target`, the service chooses the recipient by the spoken words. */
export const TALK_AUTO = 'auto';

const PLACES: readonly TalkPlace[] = ['notch', 'top', 'corner', 'edge', 'off'];

export const defaultPlace = (platform: TalkPlatform): TalkPlace =>
  platform === 'win32' ? 'corner' : 'notch';

const recordOf = (value: unknown): Record<string, unknown> =>
  value !== null && typeof value === 'object' ? (value as Record<string, unknown>) : {};

/** Returns complete and valid settings. Replaces missing and invalid values with defaults. */
export function cleanTalkSettings(stored: unknown, platform: TalkPlatform): TalkSettings {
  const raw = recordOf(stored);
  const notes = recordOf(raw.notes);
  const place = placeFrom(raw, platform);
  return {
    catVisible: place !== 'off',
    place,
    notes: { on: notes.on !== false, wait: notes.wait !== false, done: notes.done !== false },
    stopKey: stopKey(raw.stopKey, platform)?.id ?? 'off',
    key: talkKey(raw.key, platform).id,
    answer: raw.answer === 'show' ? 'show' : 'speak',
    edge: raw.edge === 'left' ? 'left' : 'right',
    y: Number.isFinite(raw.y) ? Math.max(0.05, Math.min(0.95, raw.y as number)) : 0.5,
    target: typeof raw.target === 'string' && /^[\w-]{1,64}$/.test(raw.target) ? raw.target : TALK_AUTO,
  };
}

function placeFrom({ place, catVisible }: Record<string, unknown>, platform: TalkPlatform): TalkPlace {
  const known = PLACES.find((each) => each === place);
  // Older versions stored only whether the cat is shown.
  if (!known) return catVisible === false ? 'off' : defaultPlace(platform);
  return known === 'notch' && platform === 'win32' ? 'top' : known;
}
