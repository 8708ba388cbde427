import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { subscribe, tell } from './calls';

/** Recording and playing for push-to-talk, the same on both pages that can do it. */
export const talkAudio: TalkAudioBridge = {
  onRecord: subscribe('cat:record'),
  onPlay: subscribe('cat:play'),
  level: (value) => tell('cat:level')(Number(value) || 0),
  audio: tell('cat:audio'),
  pcm: tell('cat:pcm'),
  played: () => tell('cat:played')(),
};
