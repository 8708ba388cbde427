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
    /** Stops recording and waits until all sound was sent. Returns false if the recording hadn't begun yet. */
    const stop = async (): Promise<boolean> => {
      const stopped = capture;
      const delivered = capture?.stop();
      capture = null;
      running?.abort();
      running = null;
      await delivered;
      return stopped !== null;
    };
    const start = async () => {
      const mine = new AbortController();
      running = mine;
      try {
        capture = (await record(bridge, mine.signal, restart)) ?? capture;
      } catch {
        if (running !== mine) return;
        void stop();
        bridge.audio(null);
      }
    };
    /** Continues with another microphone after the current one was disconnected. */
    const restart = () => {
      void stop();
      void start();
    };
    const unsubscribe = bridge.onRecord(async ({ on }) => {
      if (on) {
        if (!running) void start();
        return;
      }
      // This only reports the end. The sound itself was already sent in chunks.
      bridge.audio((await stop()) ? { data: new Uint8Array(), type: 'audio/pcm' } : null);
    });
    return () => {
      unsubscribe();
      void stop();
    };
  }, [bridge]);
}

/** Records until the signal is aborted. Resolves once the recording has begun, or to null if it was aborted before. */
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
