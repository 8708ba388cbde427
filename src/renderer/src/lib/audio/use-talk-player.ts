import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { useEffect } from 'react';

/** Plays spoken answers. A new one replaces the current one, which is then not reported as played. */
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

/** Returns a function that stops the sound. `onEnd` is called when the sound ends or fails, but not when stopped. */
function play({ data, type }: { data: Uint8Array; type?: string }, onEnd: () => void): () => void {
  const address = URL.createObjectURL(new Blob([data as BlobPart], { type: type || 'audio/wav' }));
  const audio = new Audio(address);
  let isOver = false;
  const stop = () => {
    isOver = true;
    audio.pause();
    URL.revokeObjectURL(address);
  };
  const ended = () => {
    if (isOver) return;
    stop();
    onEnd();
  };
  audio.onended = ended;
  audio.onerror = ended;
  audio.play().catch(ended);
  return stop;
}
