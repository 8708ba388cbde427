/*
 * Checks that events a person didn't cause at that moment leave their typing alone: a conversation
 * that opens late, a channel that is deleted, an agent or organisation that is ready. To hit the
 * moment in between, a test holds a request at the service, types the first half of a text, lets
 * the request go, waits for its effect and types the rest without clicking again. The final text
 * then shows whether the focus, the cursor and the words survived.
 */
import { expect, test } from 'vitest';
import { enter } from './conversation';
import { consentTo, holdClock } from './person';

/** Returns the text of the message field if it has the focus; otherwise null. */
const writing = () => {
  // This function runs inside the page, so it can't use variables or helpers of the test file.
  const field = document.activeElement as HTMLTextAreaElement | null;
  return field?.matches('main textarea') ? field.value : null;
};

test('a message that is typed before an agent’s conversation opens is sent only to that agent', async () => {
  const { page, service, channelOf } = await enter();
  const { state, switches, push } = service;
  const field = page.locator('main textarea');
  const row = page.locator('.sidebar').getByText('Mats', { exact: true });
  // Deletes the conversation at the service and tells the page about it. The next click on the
  // agent then has to create it anew.
  const forget = () => {
    const { id } = channelOf('Mats');
    state.channels.delete(id);
    push('channel.deleted', { id });
  };
  // The conversation may not exist at this point, which gives an empty list. The filter leaves out
  // the agent's answers.
  const written = (name: string) => {
    const messages = state.messages.get(channelOf(name)?.id) ?? [];
    return messages.map(({ content }) => content).filter((text) => text.startsWith('Only'));
  };
  const asked: string[] = [];
  // Records the method of each request for a direct conversation. One `POST` at the end means that
  // the second click didn't ask again.
  page.on('request', (request) => request.url().includes('/bolm/dm/') && asked.push(request.method()));

  forget();
  switches.set({ rules: [{ path: '/bolm/dm/*', held: 'answer', times: 1 }] });
  await row.click();
  await field.click();
  await page.keyboard.type('Only for ');
  // Clicking the same agent again while the first request is held must neither clear the text nor
  // take the focus.
  await row.click();
  await page.keyboard.type('you, !');
  // Puts the cursor before the exclamation mark. “Mats” is typed after the conversation has opened
  // and must land there, so the cursor's position has to survive, not just the text.
  await page.keyboard.press('ArrowLeft');
  switches.letGo();
  await page.locator('main .bw-send[data-mode=send]').waitFor();
  await page.keyboard.type('Mats');
  await page.keyboard.press('Enter');
  await expect.poll(() => [written('allgemein'), written('Mats')]).toEqual([[], ['Only for you, Mats!']]);
  expect(asked).toEqual(['POST']);

  // Otherwise, the agent's answer would bring the deleted conversation back.
  await page.getByText('gearbeitet').waitFor();
  // If the conversation can't be created, the previous one returns, and the text is kept for the next try.
  forget();
  await page.getByRole('heading', { name: 'allgemein' }).waitFor();
  switches.set({ rules: [{ path: '/bolm/dm/*', held: 'request', times: 1, fail: { status: 500 } }] });
  await row.click();
  await page.keyboard.type('Only you');
  switches.letGo();
  await page.getByText('Das Gespräch mit Mats ließ sich nicht öffnen').waitFor();
  // The focus mustn't move to the channel that has returned, or a text meant for the agent would
  // end up in front of everyone there.
  await page.keyboard.type(' to nobody');
  await expect(field.getAttribute('placeholder')).resolves.toContain('#allgemein');
  await expect(field.inputValue()).resolves.toBe('');
  switches.set({ rules: [{ path: '/bolm/dm/*', held: 'answer', times: 1 }] });
  await row.click();
  // The text from the failed try comes back without the words typed after the failure.
  await expect.poll(() => field.inputValue()).toBe('Only you');
  // The first line can't be sent yet, so both lines become one message.
  for (const key of ['Enter', 'a', 'Enter']) await page.keyboard.press(key);
  switches.letGo();
  await expect.poll(() => written('Mats')).toEqual(['Only you\na']);
});

test('when the open channel is deleted, its unsent text can be copied, and other texts stay unchanged', async () => {
  const { page, service, open, send, channelOf, agentOf } = await enter();
  await holdClock(page);
  const { state, switches, push } = service;
  const heading = (name: string) => page.getByRole('heading', { name, exact: true });
  const field = page.locator('main .composer textarea');

  await field.click();
  // This draft belongs to another channel and must come through the deletion unchanged.
  await page.keyboard.type('Half a sentence');

  // The channel to delete contains a question and a tile, so that half-written texts are lost there as well.
  const question = { id: 'when', question: 'When?', options: [], allow_other: true };
  const tile = { title: 'Room', inputs: [{ id: 'place', label: 'Where?', type: 'text' }] };
  for (const meta of [{ question }, { tile }])
    service.say({ channel: channelOf('ideen'), author: state.author(agentOf('Otto').id), content: '', meta });
  await open('ideen');
  switches.set({ rules: [{ path: '/bolm/channels/*/messages', method: 'POST', fail: { status: 500 } }] });
  await send('Unsent');
  await page.locator('.msg-failed').waitFor();
  await page.keyboard.type('An idea ');
  await page.getByLabel('Where?').fill('Outside');
  await page.getByLabel('Eigene Antwort').fill('Tomorrow');
  // Returns the focus to the message field, so the person is in the middle of writing when the
  // channel disappears.
  await field.press('End');
  const { id } = channelOf('ideen');
  state.channels.delete(id);
  push('channel.deleted', { id });
  await heading('allgemein').waitFor();
  await page.getByRole('status').getByText('#ideen').waitFor();
  await page.waitForTimeout(300);
  // These words were meant for the deleted channel, so they mustn't be added to the draft that is
  // now visible.
  await page.keyboard.type('for you');
  await expect(field.inputValue()).resolves.toBe('Half a sentence');
  // The person may come back to their computer only later.
  await page.clock.fastForward(60_000);
  await page.getByRole('button', { name: 'Text kopieren' }).click();
  await field.click();
  await page.keyboard.press('Control+V');
  // The failed message, both half-written answers and the draft are joined by empty lines, and the
  // space after “An idea” is gone. The first text directly follows “sentence” because it was
  // pasted at the cursor.
  await expect.poll(() => field.inputValue()).toBe('Half a sentenceUnsent\n\nTomorrow\n\nOutside\n\nAn idea');
});

test('a new agent or organisation doesn’t take the focus from a person who is typing', async () => {
  const { app, page, service, send } = await enter();
  const field = page.locator('main textarea');

  await page.keyboard.press('Control+Shift+N');
  await page.locator('.ap-col :focus').press('ArrowUp');
  await page.locator('.ap-col textarea:focus').pressSequentially('Gießt die Pflanzen');
  const next = page.locator('.ap-bar button').last();
  await next.click();
  await page.getByPlaceholder('z. B. Nora').fill('Gustav');
  for (let step = 0; step < 4; step++) await next.click();
  service.switches.set({ rules: [{ path: '/agents', method: 'POST', held: 'answer', times: 1 }] });
  await next.click();
  // The person goes back to writing while the new agent is still being created.
  await field.click();
  await page.keyboard.type('Half a ');
  service.switches.letGo();
  await page.locator('.ap-col').waitFor({ state: 'detached' });
  await page.locator('.sidebar').getByText('Gustav', { exact: true }).waitFor();
  // Typed after the form has closed and the agent is in the sidebar, the two moments that could
  // move the focus.
  await page.keyboard.type('sentence');
  await expect(page.evaluate(writing)).resolves.toBe('Half a sentence');

  await app.control.openUrl('zavi-bolm://zavi');
  await page.getByRole('heading', { name: 'Zavi' }).waitFor();
  await send('Eine Organisation für den Verein, bitte');
  service.switches.set({ rules: [{ path: '/bolm/setup/actions/*/decide', held: 'request', times: 1 }] });
  await page.getByLabel('Name der Organisation').fill('Ruderverein');
  await consentTo(page.getByRole('button', { name: 'Anlegen', exact: true }));
  await field.click();
  await page.keyboard.type('Thank ');
  service.switches.letGo();
  const go = page.getByRole('button', { name: 'Wechseln', exact: true });
  await go.waitFor();
  await page.keyboard.type('you');
  await expect(page.evaluate(writing)).resolves.toBe('Thank you');
  // The new organisation opens when the person clicks, and not by itself while they write.
  await go.click();
  await expect.poll(() => page.locator('.d1-orgbtn b').textContent()).toBe('Ruderverein');
});
