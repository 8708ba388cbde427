/*
 * Follows one settings session on a simulated Mac, with the interface in German, from no access at
 * all to a connected computer with a log. The page is operated by mouse and keyboard, while `ask`
 * sends tool calls through the service as an agent, and the pane must then show them. The steps
 * build on each other: the calls come after the computer is saved and connected.
 */
import { expect, test } from 'vitest';
import { openChannel, startSignedIn } from './person';

test('a person lets agents use this computer, grants missing permissions and sees what agents do', async () => {
  const { app, page } = await startSignedIn({ platform: 'darwin' });
  const { control, service } = app;
  await control.setPermission('screen', 'denied');
  await openChannel(page, 'Nora');
  await page.keyboard.press('Meta+,');
  await page.getByRole('button', { name: 'Dieser Mac' }).click();
  // The agent is copied with `os_access` set to 'control', so the stored agent keeps its own
  // value.
  const ask = (tool: string, args: object) =>
    service.devices.call({
      agent: { ...service.state.agents.get('a_nora')!, os_access: 'control' },
      userId: 'u_mira',
      tool,
      args,
    });

  const pane = page.locator('.settings-pane');
  await pane.getByText('Kein Agent kommt an diesen Mac').waitFor();
  await pane.getByRole('button', { name: 'Einstellen' }).press('Enter');
  await page.keyboard.press('Space');
  // Space alone must not register anything. The service still lists no device here, before the
  // save button is clicked.
  expect(service.devices.of('u_mira')).toEqual([]);
  await page.getByRole('button', { name: /^Speichern/ }).click();
  await pane.getByText('Verbunden', { exact: true }).waitFor();
  await pane.getByText('Riskantes bestätigst du vorher im Chat.').waitFor();

  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('device-enabled');

  // The person grants the permission in the system's own settings and returns.
  await pane.getByRole('button', { name: 'Erlauben …' }).click();
  await control.setPermission('screen', 'granted');
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await expect.poll(() => pane.getByText('Erlaubt', { exact: true }).count()).toBe(2);

  await ask('os_read_file', { path: '~/.ssh/config' });
  await pane.getByText(/^Gesperrt: .*config/).waitFor();
  await ask('os_system_info', {});
  await pane.getByText('Nora · Automatisch').waitFor();

  // With the two calls above, 102 calls have been made by the end of this loop, but the button
  // must offer 100.
  for (let i = 1; i <= 100; i++) await ask('os_read_file', { path: `~/.ssh/key-${i}` });
  await pane.getByRole('button', { name: 'Alle 100 zeigen' }).click();
  await pane.getByText('~/.ssh/key-100').first().waitFor();
  await pane.getByRole('button', { name: 'Leeren' }).first().click();
  await pane.getByText('Noch nichts. Was Agents hier tun, steht dann hier.').waitFor();

  await pane.getByRole('button', { name: 'MCP-Server öffnen' }).click();
  await page.getByRole('tab', { name: 'MCP-Server', selected: true }).waitFor();
});
