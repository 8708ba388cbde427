import { expect, test } from 'vitest';
import { enter } from './conversation';

test('settings and dialogs of the previous organisation disappear before the next one has loaded', async () => {
  const { page, service } = await enter();
  const { state, switches } = service;
  // A switch of organisation waits for these responses.
  const held = [
    { path: '/auth/user/profile', held: 'request' as const },
    { path: '/orgs', held: 'request' as const },
  ];
  const reset = async () => {
    await page.locator('.settings-card').getByRole('button', { name: 'Mehr' }).first().click();
    await page.getByRole('menuitem', { name: 'Alles zurücksetzen' }).click();
    return page.getByRole('alertdialog').innerText();
  };

  // Adds a memory by which the test recognises the settings of the other organisation.
  state.memories.set('org_riverside', [
    { ...state.memories.get('org_nordlicht')![0]!, id: 'oars', name: 'oars' },
  ]);
  await page.keyboard.press('Control+,');
  await page.locator('[data-section=memory]').click();
  await page.locator('.settings-card').getByText('arbeitszeiten').first().waitFor();
  switches.set({ rules: held });
  // First case: the person switches to the other organisation.
  await page.keyboard.press('Control+2');
  await page.locator('.settings-card').getByText('oars').first().waitFor();
  await expect(reset()).resolves.toMatch(/\b1 /);
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  switches.reset();
  await page.getByRole('heading', { name: 'general' }).waitFor();
  await page.keyboard.press('Control+1');
  await page.getByRole('heading', { name: 'allgemein' }).waitFor();

  // Second case: the service denies access to the organisation while a dialog is open.
  await page.locator('.sidebar').getByRole('button', { name: 'Channel anlegen' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('textbox').first().fill('nur-für-uns');
  switches.set({ rules: held, refuseOrgs: true, cutSockets: 4403 });
  await dialog.waitFor({ state: 'detached' });
});
