/*
 * Plays the events of an update on a timer, without any network or installation. A check reports
 * progress until it fails or completes, and three variables shared by the calls decide whether a
 * check may start and whether it fails.
 */
import type { UpdateEvent, UpdateService } from './update-service';

const STEP_MS = 220;
const INSTALL_MS = 2_600;
const VERSION = '9.9.0';
const TOTAL = 100 * 1024 * 1024;

/** Simulates an update for developing the page's banner. With `failsFirst`, the first download fails at 60 %. */
export function simulatedService(
  report: (event: UpdateEvent) => void,
  failsFirst: boolean,
  random: () => number = Math.random,
): UpdateService {
  let running = false;
  let failAt = failsFirst ? 0.6 : Number.POSITIVE_INFINITY;
  let done = false;

  return {
    async check() {
      // A repeated check is ignored without an event, so it can't start a second timer or download
      // a finished update again.
      if (running || done) return;
      running = true;
      report({ type: 'checking' });
      let progress = 0;
      let announced = false;
      const timer = setInterval(() => {
        // Each step adds 2 to 5 %. With random fixed at 0.5 it adds 3.5 %, so 60 % is passed at
        // step 18, after 3.96 seconds.
        progress = Math.min(1, progress + 0.02 + random() * 0.03);
        if (progress < 1 && progress < failAt) {
          if (!announced) report({ type: 'available', version: VERSION });
          announced = true;
          report({
            type: 'progress',
            percent: progress * 100,
            transferred: Math.round(progress * TOTAL),
            total: TOTAL,
          });
          return;
        }
        clearInterval(timer);
        running = false;
        if (progress >= failAt) {
          // Progress is capped at 1 and can't reach infinity, so the next check succeeds.
          failAt = Number.POSITIVE_INFINITY;
          report({ type: 'failed', message: 'net::ERR_CONNECTION_RESET (simuliert)' });
        } else {
          done = true;
          report({ type: 'downloaded', version: VERSION });
        }
      }, STEP_MS);
    },
    quitAndInstall() {
      setTimeout(() => {
        done = false;
        report({ type: 'none', version: VERSION });
      }, INSTALL_MS);
    },
  };
}
