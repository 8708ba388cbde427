import type { TalkAgent, TalkSettings } from '@shared/bolm-bridge';
import type { CatState } from '@shared/ipc/kinds/cat';
import { PLATFORM } from 'computer-use/platform';
import { z } from 'zod';
import { settingsFile } from '../../settings/settings-file';
import { cleanTalkSettings } from './clean-settings';
import { talkPlatform } from './keys';

export const PLATFORM_KEYS = talkPlatform(PLATFORM);

/** What push-to-talk is doing, for the person. */
export interface TalkView extends Pick<CatState, 'state' | 'text' | 'level' | 'error'> {
  /** Whom the words have reached, by name. */
  to?: string;
}

/** Shown at the island; without a text it is still awaited. */
export interface TalkAnswer {
  phase: 'thinking' | 'answer';
  text: string | null;
  agentId: string | null;
  name: string | null;
}

export interface Recipient {
  id: string;
  name: string;
}

/** What somebody said that has reached nobody. */
export interface Unsent {
  /** As the person sees it. */
  view: TalkView;
  /** As far as they were recognised. */
  words: string;
  retry: () => void;
}

const file = settingsFile('talk', {
  talk: z.unknown().transform((stored) => cleanTalkSettings(stored, PLATFORM_KEYS)),
  catCentered: z.boolean().catch(false),
});

/** All that push-to-talk knows. Whoever changes what is seen of it calls `draw`. */
export const talk = {
  get settings(): TalkSettings {
    return file.get('talk');
  },
  /** How the key works now: held, pressed once to start and once to send, or not at all. */
  mode: 'off' as 'off' | 'hold' | 'toggle',
  agents: [] as readonly TalkAgent[],
  /** The organisation that the main page shows; null is the personal context, undefined not known yet. */
  orgId: undefined as string | null | undefined,
  view: { state: 'idle' } as TalkView,
  answer: null as TalkAnswer | null,
  /** Whom the last message went to. */
  lastTarget: null as Recipient | null,
  unsent: [] as readonly Unsent[],
  /** The person hid the display: a late error must not bring it back. */
  errorsMuted: false,
};

/** Whether push-to-talk has a place on the screen also while nobody speaks. */
export const catVisible = (): boolean => talk.settings.catVisible;

/** What the person sees: words that reached nobody come back whenever nothing else is going on. */
export function shownView(): TalkView {
  const { view, answer, unsent, errorsMuted } = talk;
  const isFree = view.state === 'idle' && !answer && !(errorsMuted && !catVisible());
  return (isFree && unsent[0]?.view) || view;
}

export function storeSettings(patch: Partial<TalkSettings>): void {
  file.set('talk', cleanTalkSettings({ ...talk.settings, ...patch }, PLATFORM_KEYS));
}

/** Older versions kept the cat in a corner. */
export function centreOnce(): void {
  if (file.get('catCentered')) return;
  storeSettings({ y: 0.5 });
  file.set('catCentered', true);
}
