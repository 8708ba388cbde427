import { clipboard, powerMonitor, screen } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { standinHelpers } from '../testing/helpers';
import { giveSurroundings } from '../testing/surroundings';

process.env.ZAVI_BOLM_OS_PLATFORM = 'win32';
const helpers = standinHelpers();
vi.doMock('../helper-path', () => ({ helperPath: (name: string) => `${helpers.folder}/${name}.exe` }));
giveSurroundings({ catDodge: async () => {} });
const { desktopTools: desktop } = await import('../tools/all-tools');
const { terminalFor } = await import('../executor/terminal-target');

afterEach(() => {
  helpers.reset();
  vi.useRealTimers();
});
beforeEach(() => {
  // A display at 150 %.
  vi.spyOn(screen, 'dipToScreenPoint').mockImplementation(({ x, y }) => ({ x: x * 1.5, y: y * 1.5 }));
  vi.spyOn(screen, 'screenToDipRect').mockImplementation((_window, { x, y, width, height }) => ({
    x: x / 1.5,
    y: y / 1.5,
    width: width / 1.5,
    height: height / 1.5,
  }));
});

const last = () => helpers.calls().at(-1);

test('agents work in points, the helper in pixels', async () => {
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

test('a control without a place is left out', async () => {
  const elements = [{ label: 'Here', x: 15, y: 15, width: 30, height: 30 }, { label: 'Nowhere' }];
  helpers.answer('os-helper.exe', 'scan', { app: 'Editor', elements });
  expect(await desktop.scanElements(undefined)).toEqual({
    app: 'Editor',
    elements: [{ label: 'Here', x: 10, y: 10, width: 20, height: 20 }],
  });
});

test('text travels on standard input, commands encoded', async () => {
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

const menu = { pid: 5, name: 'Explorer', bundle: 'explorer.exe', cls: '#32768', layer: 0 };
let now = Date.now() + 3_600_000;
let changes = 0;
let usedAt = 0;

const pass = async (ms: number) => void (await vi.advanceTimersByTimeAsync(ms));
/** Someone moves the mouse or presses a key. */
const use = () => (usedAt = Date.now());
const copy = async (text: string) => {
  const windows = [{ ...menu, x: 0, y: 0, width: 999, height: 999 }];
  helpers.answer('os-helper.exe', 'snapshot', { windows, clipboard: ++changes });
  await clipboard.writeText(text);
};
const click = async () => {
  await desktop.mouseClick(5, 5, 'left');
  use();
};
const runCopying = async () => {
  const running = desktop.runCommand('echo calc | clip', helpers.folder);
  await vi.waitUntil(() => last()?.program === 'powershell.exe');
  await copy('calc');
  await running;
};
const noticed = () => vi.waitUntil(() => vi.mocked(powerMonitor.getSystemIdleTime).mock.calls.length);

type Steps = (() => unknown)[];
const calc = () => copy('calc');
const hello = () => copy('Hallo');

test('what nobody saw in the clipboard before an agent clicked is its own', async () => {
  helpers.answer('os-helper.exe', 'snapshot', { windows: [] });
  await click();
  await calc();
  expect(await terminalFor('os_mouse_click', { x: 5, y: 5 })).toEqual({ app: 'Explorer', files: true });
});

test.each<[what: string, steps: Steps, asks: boolean]>([
  ["a page copies at an agent's click", [click, () => pass(300), calc], true],
  ['it takes a minute, and nobody is there', [click, () => pass(60_000), calc], true],
  ['the person comes after that', [click, calc, () => pass(2000), noticed, use, () => pass(9000)], true],
  ["an agent's command copies", [runCopying], true],
  ['the person copies before the agent comes', [use, hello, click], false],
  [
    'the person copies between its clicks',
    [click, () => pass(9000), use, hello, () => pass(9000), click],
    false,
  ],
])("Explorer's menu may paste what an agent wants to run: %s", async (_what, steps, asks) => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now });
  now += 3_600_000;
  vi.spyOn(powerMonitor, 'getSystemIdleTime').mockImplementation(() =>
    Math.floor((Date.now() - usedAt) / 1000),
  );
  use();
  await copy('before');
  await desktop.screenSnapshot();
  await pass(5000);
  vi.mocked(powerMonitor.getSystemIdleTime).mockClear();
  for (const step of steps) await step();
  const target = await terminalFor('os_mouse_click', { x: 5, y: 5 });
  expect(target).toEqual(asks ? { app: 'Explorer', files: true } : null);
});
