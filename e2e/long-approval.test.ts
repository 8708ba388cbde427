/*
 * Checks the dialog in which a person approves a long command: it can be allowed only after its
 * end was reached, it doesn't disturb typing, and hasty input doesn't answer it. `start` opens a
 * chat, stores the application in `app` and returns the page, the dialog's locator and `run`. The
 * promise from `run` settles once the request is answered or withdrawn, so the tests first act on
 * the dialog and then await it.
 */
import { expect, test } from 'vitest';
import type { RunningApp } from './app';
import { agentAsks, startDevice } from './device';
import { atOnce, consentTo, holdClock, openChannel, untilSteady } from './person';

let app: RunningApp;

const lines = Array.from({ length: 120 }, (_, at) => `echo "Schritt ${at + 1}"`);
const command = lines.join('\n');
/** A text that turns out far longer than estimated, because the browser lays out only its visible part. */
const wide = [...lines, ...lines, ...lines.slice(100).map((line) => `${line} `.repeat(30))].join('\n');

async function start() {
  const { page, app: started } = await startDevice();
  app = started;
  await openChannel(page, 'Nora');
  return {
    page,
    // Returns the request while it is still open. Awaiting it directly would wait for an answer
    // that the test itself has to give.
    run: (command: string) => agentAsks(app, 'a_nora', 'os_run_command', { command }),
    dialog: page.getByRole('dialog', { name: '„Nora“ möchte einen Shell-Befehl ausführen.' }),
  };
}

test('a long command can be allowed only after scrolling to its end', async () => {
  const { page, run, dialog } = await start();
  const running = run(command);
  await dialog.getByText('120 Zeilen').waitFor();
  await expect.poll(() => dialog.getByRole('button', { name: 'Erlauben' }).count()).toBe(0);
  await consentTo(dialog.getByRole('button', { name: 'Weiterlesen' }));
  const text = dialog.getByRole('region', { name: 'Befehl' });
  await expect.poll(() => text.evaluate((box) => box.scrollTop)).toBeGreaterThan(0);
  // Selects the whole block, line numbers included if they were selectable. The clipboard must
  // hold exactly the command, so numbers would make the comparison fail.
  await text.evaluate((box) => getSelection()?.selectAllChildren(box.querySelector('.numbered-lines')!));
  await page.keyboard.press('Control+c');
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(command);
  // Reading on once, selecting and copying don't count as having reached the end.
  await expect.poll(() => dialog.getByRole('button', { name: 'Erlauben' }).count()).toBe(0);
  await text.press('End');
  await consentTo(dialog.getByRole('button', { name: 'Erlauben' }));
  await expect(running).resolves.toMatchObject({ result: { exitCode: 0 } });
  await dialog.waitFor({ state: 'detached' });
});

test('an approval dialog doesn’t interrupt typing, and ignores keys that were meant for the message', async () => {
  const { page, run, dialog } = await start();
  // From here on, the test moves the page's time forward itself with `page.clock.runFor`, so
  // pauses between keys don't depend on the computer's speed.
  await holdClock(page);
  const composer = page.locator('[data-tour=composer] textarea');
  await composer.click();
  const message = 'Ich schreibe gerade einen langen Satz, den niemand unterbrechen darf.';
  let asked!: ReturnType<typeof run>;
  await atOnce(page, async () => {
    // The request arrives in the middle of the sentence, after 20 characters. The poll asks the
    // bridge for it, because the dialog must not be visible yet.
    await page.keyboard.type(message.slice(0, 20));
    asked = run(command);
    await expect
      .poll(() => page.evaluate(async () => (await window.bolmBridge!.longApproval.get()).approval?.title))
      .toBeTruthy();
    await page.keyboard.type(message.slice(20));
    // A pause of one second in the typing lets the dialog appear.
    await page.clock.runFor(1000);
    await dialog.waitFor();
    // A person who hasn't noticed the dialog continues to type, and some of the keys would answer it.
    for (let n = 0; n < 5; n++) {
      // Five rounds of four keys with 100 ms after each make 5 × 4 × 100 = 2000 ms of steady
      // typing. Neither Escape nor Enter may answer the dialog in that time.
      for (const key of ['a', 'Escape', 'Tab', 'Enter']) {
        await page.keyboard.press(key);
        await page.clock.runFor(100);
      }
    }
  });
  await expect.poll(() => composer.inputValue()).toBe(message);

  // The request belongs to the application and not to the page, so the dialog must come back after
  // a reload.
  await page.reload();
  await dialog.waitFor();
  // An answer with an ID that doesn't match must be ignored. If it counted, the command would be
  // allowed and `asked` wouldn't end with an error.
  await page.evaluate(() => window.bolmBridge!.longApproval.answer('an earlier one', true));
  // Even when agents may work while the screen is locked, locking it ends a request that is still
  // waiting for an answer.
  await page.evaluate(() => window.bolmBridge!.device.setWorkWhenLocked(true));
  await app.control.power('lock-screen');
  await dialog.waitFor({ state: 'detached' });
  await expect(asked).resolves.toHaveProperty('error');

  await app.control.power('unlock-screen');
  const again = run(command);
  await dialog.waitFor();
  // Escape declines only after the dialog has begun to accept answers, so the test waits for the
  // button first.
  await untilSteady(dialog.getByRole('button', { name: 'Ablehnen' }));
  await page.keyboard.press('Escape');
  await expect(again).resolves.toMatchObject({ error: expect.stringContaining('abgelehnt') });
  await dialog.waitFor({ state: 'detached' });
});

test('hasty clicks and keys don’t allow a command, and keys for the dialog don’t reach the message', async () => {
  const { page, run, dialog } = await start();
  await holdClock(page);
  const composer = page.locator('[data-tour=composer] textarea');
  await composer.fill('Halb geschrieben');
  // `wide` has 120 + 120 + 20 = 260 lines, and each of the last 20 repeats its text 30 times.
  const asked = run(wide);
  const readOn = dialog.getByRole('button', { name: 'Weiterlesen' });
  await readOn.waitFor();
  // The dialog ignores answers for a moment, but scrolling works immediately.
  await page.keyboard.press('PageDown');
  const text = dialog.getByRole('region', { name: 'Befehl' });
  await expect.poll(() => text.evaluate((box) => box.scrollTop)).toBeGreaterThan(0);
  // A dialog that a link opens later is above the approval and receives the keys.
  await app.control.openUrl('zavi-bolm://agents/install?t=Morning-Brief');
  const later = page.getByRole('dialog', { name: 'Agent hinzufügen' });
  await later.getByRole('button', { name: 'Schließen' }).click();
  await later.waitFor({ state: 'detached' });

  const allow = dialog.getByRole('button', { name: 'Erlauben' });
  await text.evaluate((box) => box.scrollTo(0, box.scrollHeight));
  await untilSteady(readOn);
  // The jump went to the estimated end. Once the wide lines are laid out, there is more text
  // below, so the command can't be allowed yet.
  await expect.poll(() => allow.count()).toBe(0);
  // Clicks from inside the page, because the browser driver can be too slow to simulate hasty clicks.
  await readOn.evaluate(async (button: HTMLElement) => {
    // `button` stays the same element throughout. If its label changes to `Erlauben` in place, the
    // remaining clicks land on that and must not allow the command.
    for (let n = 0; n < 12; n++) {
      button.click();
      await new Promise((done) => setTimeout(done, 300));
    }
  });
  await allow.focus();
  await untilSteady(allow);
  // The first Enter allows the command. The second comes right after it and must not reach the
  // message field, whose text is compared below.
  await atOnce(page, async () => {
    await page.keyboard.press('Enter');
    await page.keyboard.press('Enter');
  });
  await expect(asked).resolves.toHaveProperty('result');
  await expect.poll(() => composer.inputValue()).toBe('Halb geschrieben');
});
