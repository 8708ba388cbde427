import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { useEffect } from 'react';
import { closeMicrophone, openMicrophone } from './microphone';
import { startPcmCapture } from './pcm-capture';

const LEVEL_MS = 120;

/** Records for push-to-talk whenever the application process asks for it. */
export function useTalkRecorder(bridge: TalkAudioBridge): void {
  useEffect(() => {
    let running: AbortController | null = null;
    let hears = false;
    const stop = () => {
      running?.abort();
      running = null;
      hears = false;
    };
    const start = async () => {
      const mine = new AbortController();
      running = mine;
      try {
        await record(bridge, mine.signal);
        if (running === mine) hears = true;
      } catch {
        if (running !== mine) return;
        stop();
        bridge.audio(null);
      }
    };
    const unsubscribe = bridge.onRecord(({ on }) => {
      if (on) {
        if (!running) void start();
        return;
      }
      // Only says that it is over: the sound itself has gone out in chunks.
      const end = hears ? { data: new Uint8Array(), type: 'audio/pcm' } : null;
      stop();
      bridge.audio(end);
    });
    return () => {
      unsubscribe();
      stop();
    };
  }, [bridge]);
}

/** Settles once the microphone is heard. The signal also ends it while the microphone is being opened. */
async function record(bridge: TalkAudioBridge, signal: AbortSignal): Promise<void> {
  const stream = await openMicrophone();
  if (signal.aborted) return closeMicrophone(stream);
  signal.addEventListener('abort', () => closeMicrophone(stream));
  const capture = await startPcmCapture(stream, bridge.pcm);
  if (signal.aborted) return capture.stop();
  const timer = setInterval(() => bridge.level(capture.level()), LEVEL_MS);
  signal.addEventListener('abort', () => {
    clearInterval(timer);
    capture.stop();
  });
}
