import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { subscribe, tell } from './calls';

/** Recording and playback for push-to-talk, shared by the pages of the island and the cat. */
export const talkAudio: TalkAudioBridge = {
  onRecord: subscribe('cat:record'),
  onPlay: subscribe('cat:play'),
  level: (value) => tell('cat:level')(Number(value) || 0),
  audio: tell('cat:audio'),
  pcm: tell('cat:pcm'),
  played: () => tell('cat:played')(),
};
