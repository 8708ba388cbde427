import type { SpokenSound } from '@shared/ipc/kinds/talk-audio';
import { islandWebContents } from 'computer-use/island';
import { sendTo } from '../../ipc/windows';
import { isCatReady } from './cat/window';
import { talk } from './state';

/** The page that records and plays sound. */
export type Recorder = 'cat' | 'island';

/** Returns the page that records and plays now, or null if it isn't ready. */
export function recorderNow(): Recorder | null {
  if (talk.settings.place === 'edge') return isCatReady() ? 'cat' : null;
  return islandWebContents() ? 'island' : null;
}

export function setRecording(recorder: Recorder, on: boolean): void {
  if (recorder === 'cat') sendTo('cat', 'cat:record', { on });
  else sendTo('island', 'cat:record', { on });
  sendTo('main', 'bolm:voice-event', { type: 'talk', on });
}

/** Plays a sound. Returns false if there is no page for it. */
export function play(sound: SpokenSound): boolean {
  const recorder = recorderNow();
  if (recorder === 'cat') sendTo('cat', 'cat:play', sound);
  if (recorder === 'island') sendTo('island', 'cat:play', sound);
  return recorder !== null;
}

/** Stops the sound in both pages, because the place of push-to-talk may have changed since it began. */
export function stopPlaying(): void {
  sendTo('cat', 'cat:play', null);
  sendTo('island', 'cat:play', null);
}
