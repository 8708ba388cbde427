/*
 * Checks that undo and redo work on one text field at a time, although the channel, an open thread
 * and a form each keep their own text. The tests press real keys and compare whole field values,
 * so a change in the wrong field is noticed as well. Each test starts its own app, so no undo
 * steps are left from the one before.
 */
import type { Page } from 'playwright-core';
import { beforeEach, expect, test } from 'vitest';
import { startSignedIn } from './person';

let page: Page;

beforeEach(async () => {
  ({ page } = await startSignedIn({ locale: 'en-GB' }));
});

/**
 * The attribute `data-compact` tells the thread's composer from the channel's when both are
 * visible.
 */
const channel = () => page.locator('.composer:not([data-compact]) textarea');
const thread = () => page.locator('.composer[data-compact] textarea');
const texts = async () => [await channel().inputValue(), await thread().inputValue()];

test('undo and redo change only the text field with the focus, and keep the focus there', async () => {
  const message = page.locator('.msg[id]').first();
  await message.hover();
  await message
    .getByRole('button', { name: /thread/i })
    .first()
    .click();
  await thread().click();
  await page.keyboard.type('For the thread');

  await channel().click();
  await page.keyboard.type('For the channel');
  await page.keyboard.press('Enter');
  await expect.poll(() => channel().inputValue()).toBe('');
  // The field was emptied by sending. Undo mustn't bring the sent text back, or the next words
  // would be added to it.
  await page.keyboard.press('Control+z');
  await page.keyboard.type('On with it');
  await expect.poll(texts).toEqual(['On with it', 'For the thread']);
  // Undo is pressed more often than this field has changes. The other field must stay as it is.
  for (let i = 0; i < 9; i += 1) await page.keyboard.press('Control+z');
  await expect.poll(texts).toEqual(['', 'For the thread']);

  await thread().click();
  await page.keyboard.press('Control+Shift+z');
  // There is nothing to redo here. The full stop shows that the focus and the cursor are still at
  // the end of the thread's text.
  await page.keyboard.type('.');
  await expect.poll(texts).toEqual(['', 'For the thread.']);
});

test('words typed into a form aren’t undone letter by letter', async () => {
  await page.locator('.sidebar').getByText('Ida', { exact: true }).click();
  await page.getByRole('button', { name: 'Open profile' }).first().press('Enter');
  await page.locator('.agent-col').getByRole('button', { name: /^Job/ }).first().press('Enter');
  const job = page.locator('.agent-col textarea').first();
  await job.press('Control+End');
  const before = await job.inputValue();
  // The bar with the save button appears at the first letter, which may then be an undo step of its own.
  await page.keyboard.type('. And some words');
  await expect.poll(() => job.inputValue()).toBe(`${before}. And some words`);
  await page.keyboard.press('Control+z');
  // Two presses have to take back all 16 characters, which works only if they were grouped.
  await page.keyboard.press('Control+z');
  await expect.poll(() => job.inputValue()).toBe(before);
});
