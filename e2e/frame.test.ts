/*
 * Checks what surrounds the conversations: going back and forward, switching organisations, side
 * panels, the sidebar and the menu. A new app is started before each test, so history, sizes and
 * unsaved edits don't carry over. `channel` finds an entry in the sidebar by the start of its
 * name, while `current` and `context` read where the person is now. They are mostly polled,
 * because the page follows a command with a delay.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { startSignedIn } from './person';

/**
 * The helpers below read these variables when they are called, so they also work with the page
 * that a restart assigns.
 */
let app: RunningApp;
let page: Page;

beforeEach(async () => {
  ({ app, page } = await startSignedIn({ locale: 'en-GB' }));
});

const channel = (name: string) =>
  page.getByRole('region', { name: 'Channels' }).getByRole('button', { name: new RegExp(`^${name}`) });

const current = () =>
  page.evaluate(() => document.querySelector('.sidebar [aria-current] .bw-sidebar-label')?.textContent);
const context = () => page.locator('.d1-orgbtn b').textContent();

async function pressMouseBack() {
  // Playwright's mouse knows the left, right and middle buttons, so "back" is sent through the
  // browser's debugging protocol.
  const session = await page.context().newCDPSession(page);
  const press = { button: 'back', x: 600, y: 300, clickCount: 1 } as const;
  await session.send('Input.dispatchMouseEvent', { ...press, type: 'mousePressed' });
  await session.send('Input.dispatchMouseEvent', { ...press, type: 'mouseReleased' });
  await session.detach();
}

/** Waits, because two commands to go back count as one if they come from different sources within 250 ms. */
const pause = () => page.waitForTimeout(260);

test('keyboard, mouse, menu and buttons each go back or forward by one place', async () => {
  // The history is now ideen, lager, shop, technik. Three different ways back lead to shop, lager
  // and ideen, and one step forward to lager.
  for (const name of ['ideen', 'lager', 'shop', 'technik']) await channel(name).click();
  await page.keyboard.press('Alt+ArrowLeft');
  await expect.poll(current).toBe('shop');
  await pause();
  await pressMouseBack();
  await expect.poll(current).toBe('lager');
  await pause();
  await app.control.chooseInMenu('View', 'Back');
  await expect.poll(current).toBe('ideen');
  await page.getByRole('button', { name: 'Forward' }).click();
  await expect.poll(current).toBe('lager');

  // Deleted channels are skipped.
  const deleted = [...app.service.state.channels.values()].find(({ name }) => name === 'shop')!;
  // The channel is removed from the service and announced to the page, as both have to agree that
  // it is gone.
  app.service.state.channels.delete(deleted.id);
  app.service.push('channel.deleted', { id: deleted.id, channel_id: deleted.id });
  await channel('shop').waitFor({ state: 'detached' });
  await pause();
  // Forward from lager would be shop. As that was deleted, a single step must reach technik.
  await page.keyboard.press('Alt+ArrowRight');
  await expect.poll(current).toBe('technik');
});

test('Ctrl and a digit switch the organisation, but not behind a dialog or over unsaved edits', async () => {
  await page.getByRole('img', { name: 'New activity in one other space' }).waitFor();
  await page.keyboard.press('Control+2');
  await expect.poll(context).toBe('Riverside Rowing Club');
  await channel('general').waitFor();

  await page.getByRole('button', { name: 'New channel' }).click();
  await page.getByRole('dialog').waitFor();
  // This must do nothing while the dialog is open. If it did switch, the organisation would no
  // longer be Riverside Rowing Club in the check further down.
  await page.keyboard.press('Control+1');
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await page.keyboard.press('Control+,');
  await page.getByLabel('Handle').fill('mira-2');
  // The switch waits for an answer now. The organisation stays the same while the question is
  // open, and "Discard" carries the switch out without another key press.
  await page.keyboard.press('Control+1');
  await page.getByRole('alertdialog', { name: 'Discard changes?' }).waitFor();
  await expect.poll(() => context()).toBe('Riverside Rowing Club');
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect.poll(context).toBe('Nordlicht Leuchten');

  // The list of organisations also fits into the smallest window with the largest text.
  await page.setViewportSize({ width: 543, height: 371 });
  await page.keyboard.press('Control+Alt+O');
  const list = page.getByRole('menu', { name: /^Switch organisation/ });
  await expect.poll(() => list.evaluate((menu) => menu.getBoundingClientRect().right)).toBeLessThan(543);
});

test('a side panel that crashes doesn’t affect the rest, and can be opened again', async () => {
  // Makes the members panel crash: nothing else calls `localeCompare` while it renders.
  await page.evaluate(() => {
    const { localeCompare } = String.prototype;
    String.prototype.localeCompare = () => {
      throw new Error('out of order');
    };
    // Keeps the original function in a closure, so the test can put it back later from outside.
    Object.assign(window, { repair: () => Object.assign(String.prototype, { localeCompare }) });
  });
  await page.getByRole('button', { name: /^Members/ }).click();
  await page.getByText('out of order').waitFor();
  await channel('lager').click();
  await expect.poll(current).toBe('lager');
  await page.evaluate(() => (window as unknown as { repair: () => void }).repair());
  // Repairing the cause is not enough: the panel is drawn again when the person asks for it.
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('heading', { name: 'Members' }).waitFor();
});

test('a sidebar width that was set by keyboard is kept after a restart', async () => {
  const edge = () => page.getByRole('separator', { name: 'Channel list width' });
  const width = async () => Number(await edge().getAttribute('aria-valuenow'));
  const before = 264;
  // The window may still be growing from its size at the sign-in.
  await expect.poll(width).toBe(before);
  await edge().focus();
  await page.keyboard.press('Shift+ArrowRight');
  // Shift and the arrow key widen the sidebar by 64 pixels, from 264 to 328.
  await expect.poll(width).toBe(before + 64);
  await app.restart();
  page = await app.page();
  await expect.poll(width).toBe(before + 64);
  // The separator could report the right value while the sidebar is drawn differently, so the real
  // width is measured too.
  await expect.poll(async () => (await page.locator('.sidebar').boundingBox())?.width).toBe(before + 64);
});

test('the menu opens the search, and the sidebar scrolls to the conversation that is chosen there', async () => {
  await app.control.moveWindow({ x: 0, y: 0, width: 1100, height: 560 });
  const row = page.locator('.sidebar [data-row]', { hasText: 'Otto' });
  const isInSight = () =>
    row.evaluate((one) => {
      const { top, bottom } = one.closest('nav')!.getBoundingClientRect();
      const box = one.getBoundingClientRect();
      return box.top >= top && box.bottom <= bottom;
    });
  // The low window puts Otto outside the visible part of the list. Without this check, the test
  // could pass without any scrolling.
  await expect(isInSight()).resolves.toBe(false);
  await app.control.chooseInMenu('Edit', 'Find');
  await page.getByRole('combobox').pressSequentially('Otto');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'Otto' }).waitFor();
  await expect.poll(isInSight).toBe(true);

  // The files have a search field of their own.
  await page.getByRole('button', { name: 'Files', exact: true }).click();
  await page.getByRole('textbox', { name: 'Search files' }).waitFor();
  await app.control.chooseInMenu('Edit', 'Find');
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.getAttribute('placeholder')))
    .toBe('Search files');
  // "Find" must have used the field of the files area, and not opened the general search as it did
  // before.
  await expect(page.getByRole('dialog').count()).resolves.toBe(0);
});
