import type { TalkAudioBridge } from '@shared/ipc/kinds/talk-audio';
import { useEffect } from 'react';
import { closeMicrophone, openMicrophone } from './microphone';
import { type PcmCapture, startPcmCapture } from './pcm-capture';

const LEVEL_MS = 120;

/** Records for push-to-talk whenever the application process asks for it. */
export function useTalkRecorder(bridge: TalkAudioBridge): void {
  useEffect(() => {
    let running: AbortController | null = null;
    let capture: PcmCapture | null = null;
    /** Answers whether anything was heard, once all of it has gone out. */
    const stop = async (): Promise<boolean> => {
      const heard = capture;
      const delivered = capture?.stop();
      capture = null;
      running?.abort();
      running = null;
      await delivered;
      return heard !== null;
    };
    const start = async () => {
      const mine = new AbortController();
      running = mine;
      try {
        capture = (await record(bridge, mine.signal, goOn)) ?? capture;
      } catch {
        if (running !== mine) return;
        void stop();
        bridge.audio(null);
      }
    };
    /** With another microphone. */
    const goOn = () => {
      void stop();
      void start();
    };
    const unsubscribe = bridge.onRecord(async ({ on }) => {
      if (on) {
        if (!running) void start();
        return;
      }
      // Only says that it is over: the sound itself has gone out in chunks.
      bridge.audio((await stop()) ? { data: new Uint8Array(), type: 'audio/pcm' } : null);
    });
    return () => {
      unsubscribe();
      void stop();
    };
  }, [bridge]);
}

/** Settles once the microphone is heard; null when the signal has closed it before, as it does at any time. */
async function record(
  bridge: TalkAudioBridge,
  signal: AbortSignal,
  onGone: () => void,
): Promise<PcmCapture | null> {
  const stream = await openMicrophone();
  const close = () => closeMicrophone(stream);
  if (signal.aborted) {
    close();
    return null;
  }
  signal.addEventListener('abort', close);
  for (const track of stream.getTracks()) {
    track.addEventListener('ended', () => signal.aborted || onGone());
  }
  const capture = await startPcmCapture(stream, bridge.pcm);
  if (signal.aborted) {
    void capture.stop();
    return null;
  }
  const timer = setInterval(() => bridge.level(capture.level()), LEVEL_MS);
  signal.addEventListener('abort', () => clearInterval(timer));
  return capture;
}
