/*
 * Takes new people from an invitation, a first sign-in or a link to a working agent, and checks
 * the results both on the page and in the state of the service. `begin` starts an app for a test
 * and keeps it in `app`, where `agentsNamed` finds it. After signing in, the page is fetched from
 * the app again before the test goes on. Several tests interrupt the steps by a reload or a failed
 * request, because the progress must survive that.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { type RunningApp, type StartOptions, startApp } from './app';
import { consentTo, PASSWORD, signInWith, startSignedIn } from './person';

let app: RunningApp;

/**
 * Has to be called before `agentsNamed`, which reads the state of the app that was started last.
 * The options come after the default language, so a test can override it.
 */
async function begin(options: StartOptions = {}): Promise<Page> {
  app = await startApp({ locale: 'en-GB', ...options });
  return app.page();
}

const agentsNamed = (name: string) =>
  [...app.service.state.agents.values()].filter((one) => one.name === name);
/**
 * The bar has several buttons, and the last one is the one that leads on.
 */
const next = (page: Page) => page.locator('.ap-bar button').last();

test('an invited person signs up, creates an agent, and receives its answer despite a reload', async () => {
  // At this pace, there is time to reload the page while the agent works.
  let page = await begin({ pace: 1, firstTime: true });
  // The invitation must be known to the service before the link with its token is opened.
  app.service.state.invitations.set('for-karla', {
    id: 'inv_karla',
    org_id: 'org_riverside',
    email: 'karla@example.com',
    invited_by: 'Sofia Marino',
    role: 'member',
    status: 'pending',
    expires_at: new Date(Date.now() + 86_400_000).toISOString(),
  });
  await app.control.openUrl('zavi-bolm://invite?token=for-karla');
  await page.getByText('Sofia Marino invited you').first().waitFor();
  await page.getByLabel('Name').fill('Karla Neu');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  for (const box of await page.getByRole('checkbox').all()) await box.click();
  await page.locator('form button[type=submit]').click();
  await page.getByRole('heading', { name: 'Confirm your email address' }).waitFor();
  await page.keyboard.type('123456');
  page = await app.page();
  await consentTo(page.getByRole('button', { name: 'Accept invitation' }));
  await page.getByText('Penny').first().waitFor();

  await page.keyboard.press('Control+Shift+N');
  await page.getByRole('radio', { name: /^Research/ }).click();
  await page.keyboard.press('Enter');
  await page.getByPlaceholder('e.g. Nora').fill('Wilma');
  // Four steps are passed with their defaults. The click after the loop is the fifth and leads to
  // the conversation with the new agent.
  for (let step = 0; step < 4; step++) await next(page).click();
  await next(page).click();
  await page.getByRole('heading', { name: 'Wilma' }).waitFor();
  await page.getByRole('textbox').last().fill('What can you do?');
  await page.keyboard.press('Enter');
  await page.getByText('What can you do?').first().waitFor();
  // The question is on the page by now, so the reload falls into the time in which the agent is
  // answering.
  await page.reload();
  await page.getByRole('heading', { name: 'Wilma' }).waitFor();
  const [wilma] = agentsNamed('Wilma');
  // Looks for the answer in the service first, because its id is needed to find the message on the
  // page. This way the page must show that very message after the reload, and not just any text.
  const answer = () =>
    [...app.service.state.messageById.values()].find((message) => message.author.id === wilma?.id);
  await expect.poll(answer).toBeTruthy();
  await page.locator(`#msg-${answer()?.id}`).waitFor();
});

test('the first steps create an agent, and the tour starts after its first answer', async () => {
  const page = await begin({ firstTime: true });
  // Takes away Tom's current organisation and his membership, so that he signs in without a
  // workspace and gets the first steps.
  app.service.state.userByEmail('tom@example.com')!.currentOrg = null;
  app.service.state.orgs.get('org_nordlicht')!.members.delete('u_tom');
  await signInWith(page, 'tom@example.com');
  const workspace = await app.page();
  await workspace.getByRole('radio', { name: /^For me/ }).click();
  await workspace.getByRole('button', { name: 'Next' }).click();
  await workspace.getByRole('radio', { name: /^Research/ }).dblclick();
  await workspace.getByLabel('Name', { exact: true }).fill('Theodor');
  // The choices and the name must outlast a reload: the button below still has to say "Create
  // Theodor".
  await workspace.reload();
  await workspace.getByRole('button', { name: 'Create Theodor' }).click();

  // After a look at another conversation, the sidebar leads back to the first steps.
  await workspace.getByRole('heading', { name: 'Send Theodor a first message' }).waitFor();
  await workspace.locator('.sidebar').getByText('Zavi', { exact: true }).click();
  await workspace.getByRole('button', { name: /^Setup · 3 of 4/ }).click();
  await workspace.getByRole('button', { name: 'Find five companies like ours' }).click();
  await workspace.getByRole('dialog', { name: 'Tour of Zavi Bolm' }).waitFor();
  const [theodor] = agentsNamed('Theodor');
  const said = () =>
    [...app.service.state.messageById.values()].filter((one) => one.author.id === theodor?.id).length;
  // Exactly one answer, so opening the tour must not have sent the message twice.
  await expect.poll(said).toBe(1);
});

test('a link to a ready-made agent works after sign-in, and a half-created agent can be completed', async () => {
  let page = await begin();
  // The link is opened before anyone has signed in, and must still lead to the "Add agent" dialog
  // afterwards.
  await app.control.openUrl('zavi-bolm://agents/install?t=Morning-Brief');
  await page.locator('input[type=email]').waitFor();
  await signInWith(page);
  page = await app.page();
  const install = page.getByRole('dialog', { name: 'Add agent' });
  await install.getByText('Frieda', { exact: true }).waitFor();
  await consentTo(install.getByRole('button', { name: 'Add' }));
  await page.getByRole('button', { name: 'Go to chat' }).click();
  await page.getByRole('heading', { name: 'Frieda' }).waitFor();
  const asked = app.service.requests.find(({ path }) => path.startsWith('/public/bolm/agent-templates/'));
  // The template is requested from a public address, so the access token must not be sent along.
  expect(asked?.headers).not.toHaveProperty('authorization');

  // Lets one PUT to an agent fail, and just once. The creation stops halfway, and "Retry" can then
  // succeed.
  app.service.switches.set({
    rules: [{ path: '/agents/*', method: 'PUT', fail: { status: 500 }, times: 1 }],
  });
  await page.keyboard.press('Control+Shift+N');
  // From the focused choice, ArrowUp leads to the one with a text field, which must take the focus
  // by itself for the next line to find it.
  await page.locator('.ap-col :focus').press('ArrowUp');
  await page.locator('.ap-col textarea:focus').pressSequentially('Waters the plants');
  await next(page).click();
  await page.getByPlaceholder('e.g. Nora').fill('Gustav');
  for (let step = 0; step < 3; step++) await next(page).click();
  await page.getByRole('radio', { name: 'View only' }).click();
  await next(page).click();
  await next(page).click();
  await page.getByRole('button', { name: 'Retry' }).click();
  await page.getByRole('heading', { name: 'Gustav' }).waitFor();
  // An array in `toMatchObject` must have the same length, so a second Gustav made by the retry
  // would fail here. The job and the access level must have arrived despite the failed request.
  expect(agentsNamed('Gustav')).toMatchObject([{ os_access: 'view', job: 'Waters the plants' }]);
});

test('a step that the guide suggests is carried out only after the person agrees', async () => {
  const { app, page } = await startSignedIn({ locale: 'en-GB' });
  await app.control.openUrl('zavi-bolm://zavi');
  await page.getByRole('heading', { name: 'Zavi' }).waitFor();
  await page.getByRole('textbox').last().fill('A channel for fairs, please');
  await page.keyboard.press('Enter');
  // The guide's message offers the channel, and the button is what creates it. The heading is
  // checked last, after following the link to the new channel.
  await consentTo(page.getByRole('button', { name: 'Create', exact: true }));
  await page.getByRole('button', { name: 'Go to channel' }).click();
  await page.getByRole('heading', { name: /messen|fairs/ }).waitFor();
});
