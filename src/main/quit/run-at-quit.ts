import { app } from 'electron';

/** How long a goodbye, which is a last message to the service, may delay quitting. */
const LONGEST_MS = 4000;

type Goodbye = () => Promise<unknown> | undefined;

const goodbyes: Goodbye[] = [];
const within = (time: number) => new Promise((done) => setTimeout(done, time));
let said: 'not yet' | 'being said' | 'all' = 'not yet';

/** Returns whether the application is quitting: all windows are closed, and only last messages are still being sent. */
export const areQuitTasksRunning = (): boolean => said !== 'not yet';

/** Calls `goodbye` at quit and waits for its promise, if it returns one. */
export function runAtQuit(goodbye: Goodbye, longestMs = LONGEST_MS): void {
  if (goodbyes.length === 0) app.on('will-quit', (event) => sayAll(event));
  goodbyes.push(() => {
    const leaving = goodbye();
    return leaving && Promise.race([leaving, within(longestMs)]);
  });
}

function sayAll(event: { preventDefault(): void }): void {
  if (said === 'all') return;
  if (said === 'being said') {
    // If the person quits again, the application still waits for its last messages.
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
