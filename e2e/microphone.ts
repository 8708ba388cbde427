/*
 * Replaces `getUserMedia` in the page with a stream fed by Web Audio, and returns functions with
 * which a test speaks, unplugs and counts open tracks. The state lives on `window`, because each
 * `evaluate` call runs separately in the page and shares nothing else with the others. Loading the
 * page anew discards the replacement.
 */
import type { Page } from 'playwright-core';
import { babble } from 'service-standin/speech/babble';

interface TestMicrophone {
  say: (wav: string) => Promise<void>;
  /**
   * Holds the tracks of all requests, including those that have ended, so users of this list check
   * `readyState`.
   */
  tracks: MediaStreamTrack[];
  pulled: boolean;
}

declare global {
  interface Window {
    testMicrophone: TestMicrophone;
  }
}

/** Replaces the page's microphone with one that hears only what a test says, and that can be unplugged. */
export async function plugMicrophone(page: Page) {
  await page.evaluate(() => {
    const context = new AudioContext();
    const room = context.createMediaStreamDestination();
    const microphone: TestMicrophone = {
      tracks: [],
      pulled: false,
      async say(wav) {
        // The sound crosses into the page as base64 text, and `atob` yields one character per
        // byte.
        const bytes = Uint8Array.from(atob(wav), (letter) => letter.charCodeAt(0));
        const source = context.createBufferSource();
        source.buffer = await context.decodeAudioData(bytes.buffer);
        source.connect(room);
        await new Promise((resolve) => {
          source.onended = resolve;
          source.start();
        });
      },
    };
    window.testMicrophone = microphone;
    navigator.mediaDevices.getUserMedia = async () => {
      if (microphone.pulled) throw new DOMException('No microphone', 'NotFoundError');
      // Each request gets its own clone. Stopping its tracks leaves the source running for later
      // requests.
      const stream = room.stream.clone();
      microphone.tracks.push(...stream.getTracks());
      return stream;
    };
  });
  return {
    /** Resolves when the text has been spoken. */
    say: (text: string) =>
      page.evaluate(
        (wav) => window.testMicrophone.say(wav),
        Buffer.from(babble(text, 130)).toString('base64'),
      ),
    /** Unplugs the microphone in use. Another one remains, unless `last` is set. */
    pull: (last: boolean) =>
      page.evaluate((pulled) => {
        window.testMicrophone.pulled = pulled;
        for (const track of [...window.testMicrophone.tracks]) {
          if (track.readyState === 'ended') continue;
          track.stop();
          // `stop()` doesn't fire `ended` by itself, so the event is sent by hand, as a real
          // unplugging would do.
          track.dispatchEvent(new Event('ended'));
        }
      }, last),
    plug: () =>
      page.evaluate(() => {
        window.testMicrophone.pulled = false;
      }),
    open: () =>
      page.evaluate(
        () => window.testMicrophone.tracks.filter(({ readyState }) => readyState === 'live').length,
      ),
  };
}
