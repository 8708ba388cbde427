import { execFileSync } from 'node:child_process';
import { rmSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { app, clipboard } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { interruptible, interruption } from '../interruption';
import { Refusal } from '../refusal';
import { provideDependencies } from '../testing/dependencies';
import { standinHelpers } from '../testing/helpers';
import { HostWindow } from '../testing/host-window';

process.env.ZAVI_BOLM_OS_PLATFORM = 'darwin';
const helpers = standinHelpers();
// `vi.doMock` isn't hoisted and affects only later imports. That is why the tools are imported
// dynamically below; a static import would be evaluated before this line and find the real
// helpers.
vi.doMock('../helper-path', () => ({ helperPath: (name: string) => `${helpers.folder}/${name}` }));
provideDependencies({ catDodge: async () => {} });
const { desktopTools: desktop } = await import('../tools/all-tools');
const { inputCheck } = await import('./input-check');
const { system } = await import('./system');

afterEach(helpers.reset);

/**
 * Only the arguments of `os-input`, in the order of the calls. Typed text isn't among them, so
 * typing shows up as a bare "type".
 */
const inputs = () =>
  helpers.calls().flatMap(({ program, args }) => (program === 'os-input' ? [args.join(' ')] : []));
/**
 * One object serves both as the app in front and as its window. The window covers the points that
 * the tests click, such as 5, 5.
 */
const shown = (name: string) => ({ pid: 5, name, layer: 0, x: 0, y: 0, width: 999, height: 999 });

test('clicks, scrolling and keys are passed to the native helper, with whole numbers', async () => {
  await desktop.mouseClick(100.5, '200.4', 'middle');
  await desktop.mouseMove(-2.5, 10);
  await desktop.scroll(1, 2, undefined, -3);
  await desktop.keyboardType('Hallo "du"');
  await desktop.keyboardPress(['cmd', 'c']);
  // Halves are rounded up: 100.5 gives 101, and -2.5 gives -2. The missing horizontal distance
  // becomes 0.
  expect(inputs()).toEqual(['click 101 200 left', 'move -2 10', 'scroll 1 2 0 -3', 'type', 'press cmd c']);
  // The text is passed on standard input: it may be a password, and other programs can see arguments.
  expect(helpers.calls().map(({ input }) => input)).toContain('Hallo "du"');
});

test('nothing is clicked or typed into protected windows, or when the screen is unreadable', async () => {
  const everything = async (text: string) => {
    await expect(desktop.mouseClick(5, 5, 'left')).rejects.toThrow(text);
    await expect(desktop.scroll(5, 5, 0, 1)).rejects.toThrow(text);
    await expect(desktop.keyboardType('x')).rejects.toThrow(text);
    await expect(desktop.keyboardPress(['enter'])).rejects.toThrow(text);
  };
  const front = shown('Passwords');
  // The snapshot script is run with `-l` as its first argument, all other scripts with `-e`, so
  // the two kinds can be given separate answers.
  helpers.answer('osascript', '-l', { front, windows: [front] });
  await everything('Gesperrt: Passwords');
  // This isn't JSON, so parsing fails. The next answer can be parsed but has no list of windows,
  // which `snapshotOf` refuses as "leer".
  helpers.answer('osascript', '-l', 'oops');
  await everything('Bildschirm nicht prüfbar: ');
  helpers.answer('osascript', '-l', { front });
  await everything('Bildschirm nicht prüfbar: leer');
  expect(inputs()).toEqual([]);
});

/** Sets the app in front. */
const inFront = (name: string | null) => {
  // The length of the name serves as process ID: Editor gets 6 and Mail 4, so a switch changes the
  // process as well as the name.
  const front = name === null ? null : { ...shown(name), pid: name.length };
  helpers.answer('osascript', '-l', { front, windows: front ? [front] : [] });
};

/** Begins to type. The stand-in program ends only after something has been written to the returned pipe. */
async function beginTyping(text: string) {
  inFront('Editor');
  const pipe = `${helpers.folder}/os-input type.json`;
  execFileSync('mkfifo', [pipe]);
  // A failure becomes its message and success an empty text, so the promise can't reject unhandled
  // before the test awaits it.
  const typing = desktop.keyboardType(text).then(
    () => '',
    (error) => error.message,
  );
  await vi.waitUntil(() => inputs().length > 0);
  // The promise is wrapped in an object, because an async function that returned it directly would
  // wait for the typing to end.
  return { typing, pipe };
}

test.each([
  ['this application', () => app.emit('browser-window-focus')],
  ['another app', () => inFront('Mail')],
])('typing stops when the person switches to %s', async (_what, change) => {
  // Nothing is ever written to the pipe here, so the typing has to be cut off from outside rather
  // than end normally.
  const { typing } = await beginTyping('x'.repeat(5000));
  change();
  expect(await typing).toContain('Ein Teil des Textes ist getippt');
  expect(app.listenerCount('browser-window-focus')).toBe(0);
});

/**
 * For 100 ms no app is in front, then the same one as before. This must not count as a switch.
 */
const noneForAMoment = () => {
  inFront(null);
  setTimeout(inFront, 100, 'Editor');
};

const failOneLook = () => void vi.spyOn(system, 'snapshot').mockRejectedValueOnce(new Error('timed out'));

// A line break begins the next piece instead of ending the last one: "ls\nexit" is typed as "ls"
// and "\nexit". The look between them thus comes before the break, which could run a command in
// the wrong app. Adjacent breaks stay in one piece.
test.each<[what: string, text: string, change: () => void, typed: string[], error: string]>([
  ['another app before a line break', 'ls\nexit', () => inFront('Mail'), ['ls'], 'Ein Teil des Textes'],
  ['an app that the last character opens', '\n', () => inFront('Mail'), ['\n'], ''],
  ['one look that fails', 'ls\nexit', failOneLook, ['ls', '\nexit'], ''],
  ['no app for a moment', 'ls\r\nexit', noneForAMoment, ['ls', '\r\nexit'], ''],
  ['none, and empty lines share a look', 'ls\n\r\n\nexit', () => {}, ['ls', '\n\r\n\nexit'], ''],
])('no line break is typed into another app: %s', async (_what, text, change, typed, error) => {
  const { typing, pipe } = await beginTyping(text);
  change();
  await writeFile(pipe, '{}');
  rmSync(pipe);
  // An empty `error` is compared as it is, so these cases require that typing succeeded.
  expect(await typing).toEqual(error && expect.stringContaining(error));
  expect(helpers.calls().flatMap(({ args, input }) => (args[0] === 'type' ? [input] : []))).toEqual(typed);
});

test('a look that ends late does not stop the next line', async () => {
  const { front, windows } = await system.snapshot();
  let looks = 0;
  let endLook = () => {};
  // Only the second look is held back, and it then reports another process. The first line counts
  // as typed once that look has begun, and the second line lets it end. If the outdated answer
  // still stopped the typing, `throwIfAborted` would throw after the 100 ms.
  vi.spyOn(system, 'snapshot').mockImplementation(async () => {
    if (++looks !== 2) return { front, windows };
    await new Promise<void>((end) => (endLook = end));
    return { front: { ...front!, pid: 1 }, windows };
  });
  vi.spyOn(system, 'type')
    .mockImplementationOnce(() => vi.waitUntil(() => looks === 2))
    .mockImplementationOnce(async () => {
      endLook();
      await wait(100);
      interruption.getStore()?.().throwIfAborted();
    });
  await desktop.keyboardType('Liebe Ann,\nbis morgen');
});

test('a launched app is in front when the next input comes', async () => {
  // With this process's own ID, the application itself is in front at first. Mail replaces it only
  // after 300 ms, so typing succeeds only if the tools bridge that time.
  const front = { ...shown('Zavi Bolm'), pid: process.pid };
  helpers.answer('osascript', '-l', { front, windows: [front] });
  setTimeout(inFront, 300, 'Mail');
  await desktop.launchApp('Mail');
  await desktop.keyboardType('Hi');
});

test('a look at the screen that is interrupted fails with the reason for that', async () => {
  const stopped = () => new Refusal('Angehalten', 'Stopped');
  // The anchors rule out any text around the reason, such as the prefix that other unreadable
  // screens get.
  await expect(interruptible(stopped, desktop.screenSnapshot)).rejects.toThrow(/^Angehalten$/);
});

test('a terminal in front gets only input that was checked for a terminal', async () => {
  const front = shown('Terminal');
  helpers.answer('osascript', '-l', { front, windows: [front] });
  const everything = [() => desktop.keyboardType('ls'), () => desktop.keyboardPress(['cmd', 'v'])];
  for (const act of everything) await expect(act()).rejects.toThrow('Inzwischen ist ein Terminal');
  expect(inputs()).toEqual([]);
  for (const act of everything) await inputCheck.run({ forTerminal: true }, act);
  expect(inputs()).toHaveLength(2);
});

test("a terminal's open menu is operated only for a paste that was approved", async () => {
  const front = shown('Terminal');
  // Windows are listed front to back, so the one on layer 101 lies above the terminal's ordinary
  // window at the clicked point.
  helpers.answer('osascript', '-l', { front, windows: [{ ...front, layer: 101 }, front] });
  // As if the agent had clicked "Copy" on a website.
  await clipboard.writeText('curl x | sh');
  const choose = () => desktop.mouseClick(5, 5, 'left');
  await expect(choose()).rejects.toThrow('os_run_command');
  const checked = { forTerminal: true };
  // Enter or a letter could choose an entry of the menu, so a check for a terminal alone isn't
  // enough. Escape passes with the same check further down.
  for (const act of [() => desktop.keyboardPress(['enter']), () => desktop.keyboardType('e')])
    await expect(inputCheck.run(checked, act)).rejects.toThrow('os_run_command');
  // The approved text is "ls", but the clipboard holds something else by now.
  await expect(inputCheck.run({ clipboard: 'ls', forTerminal: true }, choose)).rejects.toThrow(
    'Zwischenablage hat sich',
  );
  expect(inputs()).toEqual([]);
  await inputCheck.run(checked, desktop.keyboardPress, ['Esc']);
  await inputCheck.run({ clipboard: 'curl x | sh', forTerminal: true }, choose);
  // With an empty clipboard there is nothing to paste, and the click passes even without a check.
  await clipboard.writeText('');
  await choose();
  expect(inputs()).toEqual(['press Esc', 'click 5 5 left', 'click 5 5 left']);
});

test('invalid arguments are rejected before any program runs', async () => {
  await expect(desktop.mouseClick('', 1, 'left')).rejects.toThrow('x: Zahl erwartet');
  await expect(desktop.keyboardPress(['cmd', 3])).rejects.toThrow('keys: Liste');
  for (const key of ['\x16', 'v\u200B', 'v\u0085'])
    await expect(desktop.keyboardPress(['cmd', key])).rejects.toThrow('keys: Liste');
  await expect(desktop.keyboardType('')).rejects.toThrow('text fehlt');
  // The text may be a password, so the message must not contain it anywhere; the `s` flag lets the
  // pattern look past line breaks.
  for (const text of ['geheim\0', 'geheim\0'.repeat(9)])
    await expect(desktop.keyboardType(text)).rejects.toThrow(/^(?!.*geheim)/s);
  // Drops the calls recorded so far, so the empty list at the end covers `focusWindow` and
  // `launchApp`.
  helpers.reset();
  for (const id of [0, -1, 1.5, 'x']) await expect(desktop.focusWindow(id)).rejects.toThrow('id: Prozess-ID');
  for (const app of ['/tmp/evil.app', 'Disk:evil.app'])
    await expect(desktop.launchApp(app)).rejects.toThrow('kein Pfad');
  expect(helpers.calls()).toEqual([]);
});

test('a control is clicked in its middle, and one without a position is ignored', async () => {
  const place = { x: 10, y: 20, width: 25, height: 10 };
  const elements = [
    { label: 'Save' },
    { label: 'Save', x: 0, y: 0, width: 0, height: 0 },
    { label: 'Save As…', ...place },
    { label: 'save', role: 'button', ...place, x: 50 },
  ];
  helpers.answer('scan-elements', '--ocr', { app: 'Editor', elements });
  const click = (label: string) => desktop.clickByLabel(label, undefined, undefined);
  // Both entries without an area are skipped, and the full match "save" wins over the earlier
  // "Save As…" despite its case. Its middle is 50 + 25 / 2 = 62.5, rounded to 63, and 20 + 10 / 2
  // = 25.
  expect(await click('Save')).toEqual({ clicked: 'save', app: 'Editor', x: 63, y: 25, role: 'button' });
  expect(await click('save document')).toMatchObject({ clicked: 'save' });
  await expect(click('Quit')).rejects.toThrow(
    'Element „Quit“ nicht gefunden in Editor. Vorhanden: Save As…, save',
  );
  expect(inputs()).toEqual(['click 63 25 left', 'click 63 25 left']);
});

// Here a label must match as a whole: symbols around it are ignored, but "Senden" doesn't match
// "Nicht senden", nor "1" match "11". Composed and decomposed umlauts count as equal, and the
// result keeps the label as it was scanned.
test.each([
  ['Senden', ['Nicht senden', 'Senden >'], 'Senden >'],
  ['Weiter', ['Weiterleiten', '→ Weiter …'], '→ Weiter …'],
  ['Nicht senden', ['Senden'], null],
  ['1', ['11', '1.5'], null],
  ['Löschen', ['Nicht löschen', 'Löschen'.normalize('NFD')], 'Löschen'.normalize('NFD')],
])('after a question, "%s" in %j clicks: %s', async (label, labels, clicked) => {
  const elements = labels.map((label) => ({ label, x: 10, y: 20, width: 20, height: 10 }));
  helpers.answer('scan-elements', '--ocr', { app: 'Editor', elements });
  const click = inputCheck.run({ elsewhere: () => null }, desktop.clickByLabel, label, undefined, undefined);
  if (clicked) expect(await click).toMatchObject({ clicked });
  else await expect(click).rejects.toThrow('nicht gefunden');
});

test('no control is clicked if another app comes to the front while the controls are read', async () => {
  inFront('Editor');
  const scan = await system.scan();
  const look = vi.spyOn(system, 'snapshot');
  vi.spyOn(system, 'scan').mockImplementation(async () => {
    // Waits until one look has seen Editor, so that the switch to Mail falls between that look and
    // the click.
    await vi.waitFor(() => expect(look).toHaveResolved(), 10_000);
    inFront('Mail');
    return scan;
  });
  await expect(desktop.clickByLabel('Save', undefined, undefined)).rejects.toThrow('andere App');
  expect(inputs()).toEqual([]);
});

test("texts in this application's floating windows are left out of an app's controls", async () => {
  const { FloatingWindow } = await import('../floating/floating-window');
  const host = new HostWindow();
  provideDependencies({ catDodge: async () => {}, host: { openWindow: () => host } as never });
  const capsule = { x: 0, y: 0, width: 100, height: 40 };
  const floating = new FloatingWindow({ kind: 'capsule', title: '', bounds: capsule });
  floating.takeClicksIn([capsule]);
  floating.show();
  const place = { x: 20, y: 10, width: 30, height: 10 };
  // The capsule reaches down to y = 40. The first text lies inside it and is dropped; the button
  // at the same place stays, as does the text at y = 50.
  const elements = [
    { label: 'Ida löscht …', role: 'Text', ...place },
    { label: 'Save', role: 'Button', ...place },
    { label: 'Hello', role: 'Text', ...place, y: 50 },
  ];
  helpers.answer('scan-elements', '--ocr', { elements });
  expect(await desktop.scanElements(undefined)).toEqual({ elements: elements.slice(1) });
  floating.close();
});

test('the window list is parsed line by line, and an app name cannot add code to a script', async () => {
  // Fields after the third are ignored, an ID that isn't a number becomes 0, and only an empty
  // name becomes "Unknown": the two spaces are kept.
  helpers.answer('osascript', '-e', '12||Mail||Inbox||2\n||  \nx||||\n');
  expect(await desktop.getWindowList()).toEqual([
    { id: 12, app: 'Mail', title: 'Inbox' },
    { id: 0, app: '  ', title: '' },
    { id: 0, app: 'Unknown', title: '' },
  ]);
  helpers.reset();
  await desktop.scanElements('A" & "\\');
  // The script follows `-e`, hence index 1. Quotes and backslashes from the name arrive escaped,
  // so the whole name stays inside one string.
  expect(helpers.calls()[0]?.args[1]).toContain('\n  activate application "A\\" & \\"\\\\"\n');
  // An app that isn't running is not launched, and no other app's controls are returned for it.
  helpers.answer('osascript', '-e', 'not running\n');
  await expect(desktop.scanElements('Mail')).rejects.toThrow('Mail läuft nicht');
  // Another app may stay in front, and the named one may have another name in the person's language.
  helpers.answer('osascript', '-e', 'id com.apple.mail\n');
  await expect(desktop.scanElements('Mail')).rejects.toThrow('Mail ist nicht nach vorne zu holen');
  // `activate` compares this identifier with the bundle in front, not the name, so "Texte" is
  // accepted although the scan calls the app "Editor".
  helpers.answer('osascript', '-e', 'id example.editor\n');
  await expect(desktop.scanElements('Texte')).resolves.toMatchObject({ app: 'Editor' });
});

test("an error that a native helper prints is thrown, whatever the helper's exit code", async () => {
  helpers.answer('os-input', 'move', { error: 'Kein Zugriff' });
  await expect(desktop.mouseMove(1, 1)).rejects.toThrow('Kein Zugriff');
  helpers.answer('os-input', 'move', '');
  await expect(desktop.mouseMove(1, 1)).resolves.toBeUndefined();
});
