import type { TalkAgent, TalkSettings } from '@shared/bolm-bridge';
import type { CatState } from '@shared/ipc/kinds/cat';
import { PLATFORM } from 'computer-use/platform';
import { z } from 'zod';
import { settingsFile } from '../../settings/settings-file';
import { cleanTalkSettings } from './clean-settings';
import { talkPlatform } from './keys';

export const PLATFORM_KEYS = talkPlatform(PLATFORM);

/** The state of push-to-talk that the person sees. */
export interface TalkView extends Pick<CatState, 'state' | 'text' | 'level' | 'error'> {
  /** Name of the agent to whom the words are sent. */
  to?: string;
}

/** The answer that the island shows. `text` is null until it has arrived. */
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

/** The recipient of a spoken message and, once it is sent, its conversation and organisation. */
interface LastTarget extends Recipient {
  channelId?: string;
  orgId?: string | null;
}

/** A spoken message that couldn't be sent. */
export interface Unsent {
  /** The error that the person sees. */
  view: TalkView;
  /** The words that were recognised before the failure; may be empty. */
  words: string;
  retry: () => void;
}

const file = settingsFile('talk', {
  talk: z.unknown().transform((stored) => cleanTalkSettings(stored, PLATFORM_KEYS)),
  catCentered: z.boolean().catch(false),
});

/** The state of push-to-talk. Call `draw` after changing anything that the person sees. */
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
  /** The recipient of the last message. */
  lastTarget: null as LastTarget | null,
  unsent: [] as readonly Unsent[],
  /** Set when the person hides push-to-talk, so that a late error doesn't show it again. */
  errorsMuted: false,
};

/** Returns whether push-to-talk is shown even while the person doesn't use it. */
export const catVisible = (): boolean => talk.settings.catVisible;

/** Returns what the person sees. An unsent message is shown whenever there is nothing else to show. */
export function shownView(): TalkView {
  const { view, answer, unsent, errorsMuted } = talk;
  const isFree = view.state === 'idle' && !answer && !(errorsMuted && !catVisible());
  return (isFree && unsent[0]?.view) || view;
}

export function storeSettings(patch: Partial<TalkSettings>): void {
  file.set('talk', cleanTalkSettings({ ...talk.settings, ...patch }, PLATFORM_KEYS));
}

/** Moves the cat to the middle of its edge, once: older versions kept it in a corner. */
export function centreOnce(): void {
  if (file.get('catCentered')) return;
  storeSettings({ y: 0.5 });
  file.set('catCentered', true);
}
