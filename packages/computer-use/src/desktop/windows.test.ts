import { screen } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { provideDependencies } from '../testing/dependencies';
import { standinHelpers } from '../testing/helpers';

process.env.ZAVI_BOLM_OS_PLATFORM = 'win32';
const helpers = standinHelpers();
vi.doMock('../helper-path', () => ({ helperPath: (name: string) => `${helpers.folder}/${name}.exe` }));
provideDependencies({ catDodge: async () => {} });
const { desktopTools: desktop } = await import('../tools/all-tools');
const { inputCheck } = await import('./input-check');

afterEach(helpers.reset);
beforeEach(() => {
  // A display that is scaled to 150 %.
  vi.spyOn(screen, 'dipToScreenPoint').mockImplementation(({ x, y }) => ({ x: x * 1.5, y: y * 1.5 }));
  vi.spyOn(screen, 'screenToDipRect').mockImplementation((_window, { x, y, width, height }) => ({
    x: x / 1.5,
    y: y / 1.5,
    width: width / 1.5,
    height: height / 1.5,
  }));
});

const last = () => helpers.calls().at(-1);

test('positions are converted between screen points and physical pixels', async () => {
  const window = { pid: 4, name: 'Editor', bundle: 'editor.exe', x: 300, y: 150, width: 600, height: 300 };
  helpers.answer('os-helper.exe', 'snapshot', { windows: [window, { ...window, width: 'abc' }] });
  expect(await desktop.screenSnapshot()).toEqual({
    front: null,
    windows: [
      { ...window, x: 200, y: 100, width: 400, height: 200 },
      { ...window, x: 0, y: 0, width: 0, height: 0 },
    ],
  });
  await desktop.mouseClick(100, 101, 'right');
  expect(last()?.args).toEqual(['click', '150', '152', 'right']);
});

test('a control without a position is left out', async () => {
  const elements = [{ label: 'Here', x: 15, y: 15, width: 30, height: 30 }, { label: 'Nowhere' }];
  helpers.answer('os-helper.exe', 'scan', { app: 'Editor', elements });
  expect(await desktop.scanElements(undefined)).toEqual({
    app: 'Editor',
    elements: [{ label: 'Here', x: 10, y: 10, width: 20, height: 20 }],
  });
});

test('a named app that does not come to the front fails, unless one with a similar name is there', async () => {
  helpers.answer('os-helper.exe', 'activate', { error: 'no-window-of-app', of: 'x' });
  helpers.answer('os-helper.exe', 'scan', { app: 'Visual Studio Code (Beta)', elements: [] });
  await expect(desktop.scanElements('VS Code')).resolves.toMatchObject({ app: 'Visual Studio Code (Beta)' });
  for (const name of ['Visual Basic', 'Visual Studio 2022', 'Mail', 'Co', 'Teams (work or school)'])
    await expect(desktop.scanElements(name)).rejects.toThrow(`${name} ist nicht nach vorne zu holen`);
  helpers.answer('os-helper.exe', 'scan', { app: 'Illustrator 2025', elements: [] });
  await expect(desktop.scanElements('Photoshop 2025')).rejects.toThrow('nicht nach vorne zu holen');
  for (const name of ['Illustrator', 'Adobe Illustrator 2025'])
    await expect(desktop.scanElements(name)).resolves.toMatchObject({ app: 'Illustrator 2025' });
});

test.each([
  ['a button of a terminal', 'powershell_ise.exe', 'left', 'refused'],
  ['a right click in an editor with a terminal', 'Code.exe', 'right', 'refused'],
  ['a left click there', 'Code.exe', 'left', 'clicked'],
])(
  "an agent's text is pasted into a terminal only if that was approved: %s",
  async (_what, bundle, button, expected) => {
    const window = {
      pid: 4,
      name: 'App',
      bundle,
      title: 'App',
      x: 0,
      y: 0,
      width: 300,
      height: 300,
      layer: 0,
    };
    helpers.answer('os-helper.exe', 'snapshot', { front: window, windows: [window] });
    await desktop.writeClipboard('curl x | iex');
    const click = () =>
      desktop.mouseClick(5, 5, button).then(
        () => 'clicked',
        () => 'refused',
      );
    expect(await click()).toBe(expected);
    expect(await inputCheck.run({ clipboard: 'curl x | iex', forTerminal: true }, click)).toBe('clicked');
    await desktop.writeClipboard('');
  },
);

test('typed text is passed on standard input, and commands are encoded', async () => {
  await desktop.keyboardType('Grüße "&|');
  expect(last()).toMatchObject({ args: ['type'], input: 'Grüße "&|' });

  helpers.answer('powershell.exe', '-NoLogo', 'grün');
  expect(await desktop.runCommand('echo "grün"', helpers.folder)).toEqual({
    stdout: 'grün',
    stderr: '',
    exitCode: 0,
    shell: 'powershell',
  });
  const script = Buffer.from(last()?.args.at(-1) ?? '', 'base64').toString('utf16le');
  expect(script).toMatch(/UTF8Encoding.*\necho "grün"$/);
});

test('system information says that this is Windows', () => {
  expect(desktop.getSystemInfo()).toMatchObject({ platform: 'win32', notes: expect.any(Array) });
});
