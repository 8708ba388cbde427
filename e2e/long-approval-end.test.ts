import { expect, test } from 'vitest';
import { agentAsks, startDevice } from './device';

test('a long command can be allowed only once its real end was visible, even on a slow computer', async () => {
  const { app, page } = await startDevice();
  // The browser lays out only visible lines, so the last ones turn out far longer than estimated.
  const lines = Array.from({ length: 260 }, (_, at) => `echo ${at} `.repeat(at < 240 ? 1 : 60));
  void agentAsks(app, 'a_nora', 'os_run_command', { command: lines.join('\n') });
  const dialog = page.getByRole('dialog', { name: '„Nora“ möchte einen Shell-Befehl ausführen.' });
  const text = dialog.getByRole('region', { name: 'Befehl' });
  await text.waitFor();
  const allow = dialog.getByRole('button', { name: 'Erlauben' });

  /** Scrolls to the estimated end while frames render slowly. Returns how many pixels are really left below it. */
  const jump = () =>
    text.evaluate(async (box) => {
      box.scrollTo(0, box.scrollHeight);
      for (let pictures = 0; pictures < 4; pictures++) {
        await new Promise(requestAnimationFrame);
        await new Promise((next) => setTimeout(next, 5));
        const busyUntil = performance.now() + 300;
        while (performance.now() < busyUntil);
        await new Promise((next) => setTimeout(next, 5));
      }
      return Math.round(box.scrollHeight - box.clientHeight - box.scrollTop);
    });
  await expect(jump()).resolves.toBeGreaterThan(500);
  await expect.poll(() => allow.count()).toBe(0);
  await expect(jump()).resolves.toBe(0);
  await allow.waitFor();
});
