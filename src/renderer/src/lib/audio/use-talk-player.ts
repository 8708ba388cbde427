import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { useEffect } from 'react';

/** Plays spoken answers; a new one takes the place of the last, which is then not reported as played. */
export function useTalkPlayer(bridge: TalkAudioBridge): void {
  useEffect(() => {
    let stop = () => {};
    const unsubscribe = bridge.onPlay((sound) => {
      stop();
      if (sound?.data) stop = play(sound, bridge.played);
    });
    return () => {
      unsubscribe();
      stop();
    };
  }, [bridge]);
}

/** Gives what ends it. `onEnd` is also told when it can't be played, but not when it is ended from here. */
function play({ data, type }: { data: Uint8Array; type?: string }, onEnd: () => void): () => void {
  const address = URL.createObjectURL(new Blob([data as BlobPart], { type: type || 'audio/wav' }));
  const audio = new Audio(address);
  let over = false;
  const stop = () => {
    over = true;
    audio.pause();
    URL.revokeObjectURL(address);
  };
  const ended = () => {
    if (over) return;
    stop();
    onEnd();
  };
  audio.onended = ended;
  audio.onerror = ended;
  audio.play().catch(ended);
  return stop;
}
