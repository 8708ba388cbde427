import { app } from 'electron';

/** A link that hangs keeps nobody from quitting. */
const LONGEST_MS = 4000;

type Goodbye = () => Promise<unknown> | undefined;

const goodbyes: Goodbye[] = [];
const within = (time: number) => new Promise((done) => setTimeout(done, time));
let said: 'not yet' | 'being said' | 'all' = 'not yet';

/** The windows are gone, and only the goodbyes keep the application for a moment. */
export const isLeaving = (): boolean => said !== 'not yet';

/** Said when the application quits, which waits for all of them together; undefined when there is nobody to tell. */
export function sayAtQuit(goodbye: Goodbye, longestMs = LONGEST_MS): void {
  if (goodbyes.length === 0) app.on('will-quit', (event) => sayAll(event));
  goodbyes.push(() => {
    const leaving = goodbye();
    return leaving && Promise.race([leaving, within(longestMs)]);
  });
}

function sayAll(event: { preventDefault(): void }): void {
  if (said === 'all') return;
  if (said === 'being said') {
    // Asked to quit once more, it still says them to the end.
    event.preventDefault();
    return;
  }
  said = 'being said';
  const leaving = goodbyes.flatMap((goodbye) => {
    try {
      return goodbye() ?? [];
    } catch (error) {
      console.warn('[Bolm] A goodbye failed:', error);
      return [];
    }
  });
  if (leaving.length === 0) {
    said = 'all';
    return;
  }
  event.preventDefault();
  void Promise.allSettled(leaving).then(() => {
    said = 'all';
    app.quit();
  });
}
