/*
 * Checks how the application works with the desktop around it: menus, tray, notifications,
 * clipboard, shared files and downloads. `app.control` acts on the side of the desktop and
 * `window.bolmBridge` on the side of the page, and most tests start on one side and look for the
 * effect on the other. The tests for a language share one running application, so their order
 * matters: the last of them signs in. The remaining tests start an application of their own.
 */
import { existsSync } from 'node:fs';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { type RunningApp, startApp } from './app';
import { signIn, startSignedIn } from './person';

/**
 * One agent has a conversation and a line of text, the other has neither. They are listed with Ada
 * first, but the tray is expected to put the waiting agent above the working one.
 */
const agents = [
  { id: 'a', name: 'Ada', mood: 'working', line: 'CSV', channelId: 'c1', orgId: 'o1' },
  { id: 'b', name: 'Bo', mood: 'waiting', line: null, channelId: null, orgId: null },
].map((agent) => ({ ...agent, startedAt: null, threadRootId: null }));

/**
 * The rows are in the order of the tray menu, which is also how a test below picks an entry by its
 * position.
 */
const languages = {
  'de-DE': {
    quiet: 'Zavi Bolm · Alle Agents ruhen',
    rows: ['1 arbeitet, 1 wartet', 'Bo · Wartet auf dich', 'Ada · CSV'],
    settings: 'Einstellungen …',
    find: ['Bearbeiten', 'Suchen und springen'],
    back: ['Ansicht', 'Zurück'],
    help: ['Hilfe', 'Hilfe zu Zavi Bolm'],
    docs: '/de/docs',
    copyLink: 'Link kopieren',
  },
  'en-GB': {
    quiet: 'Zavi Bolm · All agents are resting',
    rows: ['1 working, 1 waiting', 'Bo · Waiting for you', 'Ada · CSV'],
    settings: 'Settings …',
    find: ['Edit', 'Find and Jump'],
    back: ['View', 'Back'],
    help: ['Help', 'Zavi Bolm Help'],
    docs: '/docs',
    copyLink: 'Copy Link',
  },
};

describe.each(Object.entries(languages))('menus, notifications and tray in %s', (locale, words) => {
  let app: RunningApp;
  beforeAll(async () => {
    app = await startApp({ locale });
    const page = await app.page();
    await page.evaluate(() => {
      // Collects arrays for calls from the bridge and plain strings for shortcuts, in the order in
      // which they arrive.
      const heard: unknown[] = [];
      Object.assign(window, { heard });
      window.bolmBridge?.onOpenChannel((...place) => heard.push(place));
      window.bolmBridge?.onNavigate((...move) => heard.push(move));
      // Pressing Ctrl alone is a keydown as well, so it is left out and only the key that goes
      // with it is recorded.
      addEventListener('keydown', ({ key, ctrlKey }) => ctrlKey && key !== 'Control' && heard.push(key));
    });
  });
  // If the start failed, `app` was never set, and closing it must not hide the first error.
  afterAll(() => app?.close());

  /** Returns the navigations and shortcuts that the page has received since the last call. Waits for at least one. */
  const heard = async () => {
    const page = await app.page();
    await page.waitForFunction(() => (window as unknown as { heard: unknown[] }).heard.length > 0);
    // Emptying the list keeps an event from turning up in a later test. It also means that a poll
    // sees each event only once.
    return page.evaluate(() => (window as unknown as { heard: unknown[] }).heard.splice(0));
  };

  test('the menu triggers the page’s shortcuts, goes back and opens the help', async () => {
    await app.control.chooseInMenu(...words.find);
    // The menu item reaches the page as if Ctrl+K had been pressed.
    await expect.poll(() => heard()).toEqual(['k']);
    await app.control.chooseInMenu(...words.back);
    await expect.poll(() => heard()).toEqual([[-1, 'menu']]);
    await app.control.chooseInMenu(...words.help);
    // The path has to follow the host directly, so the English pattern doesn't match the German
    // help under /de/docs.
    expect((await app.control.opened()).at(-1)?.target).toMatch(new RegExp(`example${words.docs}$`));
  });

  test('the context menu of a link copies it', async () => {
    const page = await app.page();
    await page.evaluate(() => {
      const link = Object.assign(document.createElement('a'), {
        href: 'https://a.example/x',
        textContent: 'link',
      });
      // Places the link in the top left corner above everything else, so that the click can't hit
      // another element.
      link.style.cssText = 'position: fixed; inset: 0 auto auto 0; z-index: 99999';
      document.body.append(link);
    });
    await page.getByText('link', { exact: true }).click({ button: 'right' });
    await expect.poll(() => app.control.popup()).toMatchObject([{ label: words.copyLink }]);
    await app.control.chooseInPopup(words.copyLink);
    await expect.poll(() => app.control.readClipboard()).toBe('https://a.example/x');
  });

  test('a notification opens its message, and disappears when the page clears it', async () => {
    const page = await app.page();
    const notify = () =>
      page.evaluate(() =>
        window.bolmBridge?.notify({
          title: 'Ada',
          subtitle: '#plans',
          body: 'Hallo',
          key: 'c1:main',
          channelId: 'c1',
          messageId: 'm1',
        }),
      );
    await expect(notify()).resolves.toBe(true);
    await expect
      .poll(() => app.control.notifications())
      .toMatchObject([{ title: 'Ada · #plans', body: 'Hallo' }]);
    await app.control.pressNotification();
    // The second value is the organisation. The notification named none, so it is undefined here,
    // while the agent in the tray test brings "o1".
    await expect.poll(() => heard()).toEqual([['c1', undefined, { threadRootId: null, messageId: 'm1' }]]);
    await notify();
    // Notifications are cleared by the key they were sent with, not by the id of a message.
    await expect(page.evaluate(() => window.bolmBridge?.notifyClear(['c1:main']))).resolves.toBe(1);
    await expect.poll(() => app.control.notifications()).toEqual([]);
  });

  test('the tray lists the active agents and opens their conversations', async () => {
    expect((await app.control.tray())?.toolTip).toBe(words.quiet);
    await signIn(app);
    const page = await app.page();
    await page.getByRole('heading', { name: 'allgemein' }).waitFor();
    await page.evaluate((list) => window.bolmBridge?.overlay.islandAgents(list as never), agents);
    await expect
      .poll(async () => (await app.control.tray())?.menu.slice(0, 3).map(({ label }) => label))
      .toEqual(words.rows);
    // Minimized first, so that the check below proves that the tray brings the window back.
    await app.control.minimizeWindow();
    // Position 0 is the summary and 1 is Bo, so 2 is Ada, who has a conversation to open.
    await app.control.chooseInTray(2);
    await expect.poll(() => heard()).toEqual([['c1', 'o1', { threadRootId: null, messageId: null }]]);
    await expect.poll(() => app.control.windows()).toMatchObject([{ visible: true, focused: true }]);
    await app.control.chooseInTray(words.settings);
    await expect.poll(() => heard()).toEqual([',']);
  });
});

test('on macOS, an open tray menu doesn’t change while agents do, and its items still work', async () => {
  const { app, page } = await startSignedIn({ platform: 'darwin' });
  const work = (line: string) =>
    page.evaluate((list) => window.bolmBridge?.overlay.islandAgents(list as never), [{ ...agents[0], line }]);
  // Not awaited here, because the promise is fulfilled only when the tray item is chosen further
  // down. The listener has to be in place before that.
  const opened = page.evaluate(
    () => new Promise((done) => window.bolmBridge?.onOpenChannel((channelId) => done(channelId))),
  );
  const label = async () => (await app.control.tray())?.toolTip;
  await work('CSV');
  await expect.poll(label).toBe('Zavi Bolm · 1 arbeitet');
  await app.control.openTrayMenu();
  const open = await app.control.popup();
  // The empty objects match any entry, but the length has to agree: seven entries, of which only
  // the first two are compared by label.
  expect(open).toMatchObject([{ label: '1 arbeitet' }, { label: 'Ada' }, {}, {}, {}, {}, {}]);
  await page.evaluate(() => window.bolmBridge?.overlay.islandAgents([]));
  await expect.poll(label).toBe('Zavi Bolm · Alle Agents ruhen');
  // The tooltip has already changed, so the update has arrived and the open menu was deliberately
  // left as it was.
  await expect(app.control.popup()).resolves.toEqual(open);
  // Ada is no longer active by now, but her item is still in the open menu and has to lead to her
  // conversation.
  await app.control.chooseInTray('Ada');
  await expect(opened).resolves.toBe('c1');
  // The menu catches up with the agents once an item has been chosen.
  await expect.poll(async () => (await app.control.tray())?.menu[0]?.label).toBe('Alle Agents ruhen');
});

test('the copy of a shared file is deleted when the application quits', async () => {
  const app = await startApp({ platform: 'darwin' });
  const page = await app.page();
  const { name, url: path } = [...app.service.state.files.values()][0]!.record;
  const url = app.service.url + path;
  // `void` drops the promise, so this call returns without waiting for the sharing to finish.
  await page.evaluate((file) => void window.bolmBridge?.shareFile(file), { name, url });
  const shared = async () => (await app.control.shared())[0] as { filePaths: string[] } | undefined;
  await expect.poll(shared).toBeTruthy();
  const [copy = ''] = (await shared())!.filePaths;
  // Without this check, a copy that was never made would pass the last one.
  expect(existsSync(copy)).toBe(true);
  await app.control.quit();
  // Waits for the process to end, because the copy may exist until then.
  await expect(app.ended()).resolves.toBe(0);
  expect(existsSync(copy)).toBe(false);
});

test('files can be previewed, and are saved without overwriting others', async () => {
  const app = await startApp();
  const page = await app.page();
  const file = [...app.service.state.files.values()].find(({ record }) => record.mime === 'application/pdf');
  if (!file) throw new Error('The demo data has no PDF');
  const { id, name, mime, url: path } = file.record;
  const url = app.service.url + path;
  const answers = await page.evaluate(
    async (request) => {
      const bridge = window.bolmBridge!;
      const save = (messageId: string) =>
        bridge.downloads.save({ ...request, messageId, agentId: null, agentName: null });
      // The calls run one after another, because each answer depends on the files saved before it.
      // The same message saved twice yields the same path and `already`. Another message with the
      // same file name gets a new file: "plan.pdf" would become "plan (1).pdf".
      return [
        await bridge.previewFile(request),
        await save('00000001'),
        await save('00000001'),
        await save('00000002'),
      ];
    },
    { id, name, mime: mime ?? null, url },
  );
  const saved = `${app.profile}/Downloads/${name}`;
  expect(answers).toEqual([
    { ok: true, mode: 'pdf' },
    { saved: true, path: saved },
    { saved: true, path: saved, already: true },
    { saved: true, path: saved.replace('.pdf', ' (1).pdf') },
  ]);
  const titles = async () => (await app.control.windows()).map(({ title }) => title);
  // The preview is a window of its own, titled with the name of the file. Signing out has to close
  // it.
  await expect.poll(titles).toContain(name);
  await page.evaluate(() => window.bolmBridge?.logout());
  await expect.poll(titles).not.toContain(name);
});
