import type { SpokenSound } from '@shared/ipc/kinds/talk-audio';
import { islandWebContents } from 'computer-use/island';
import { sendTo } from '../../ipc/windows';
import { isCatReady } from './cat/window';
import { talk } from './state';

/** The page that has the microphone and the loudspeaker. */
export type Recorder = 'cat' | 'island';

/** Null while it can't do either. */
export function recorderNow(): Recorder | null {
  if (talk.settings.place === 'edge') return isCatReady() ? 'cat' : null;
  return islandWebContents() ? 'island' : null;
}

export function tellToRecord(recorder: Recorder, on: boolean): void {
  if (recorder === 'cat') sendTo('cat', 'cat:record', { on });
  else sendTo('island', 'cat:record', { on });
  sendTo('main', 'bolm:voice-event', { type: 'talk', on });
}

/** Answers whether there is a page that plays it. */
export function play(sound: SpokenSound): boolean {
  const recorder = recorderNow();
  if (recorder === 'cat') sendTo('cat', 'cat:play', sound);
  if (recorder === 'island') sendTo('island', 'cat:play', sound);
  return recorder !== null;
}

/** The place may have changed since it began. */
export function stopPlaying(): void {
  sendTo('cat', 'cat:play', null);
  sendTo('island', 'cat:play', null);
}
