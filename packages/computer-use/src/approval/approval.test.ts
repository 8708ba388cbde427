import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ToolRequest } from '../requests';
import { changeOf, newEnds } from './change';
import { type ApprovalExtra, describeApproval, describeLong } from './describe';
import {
  callOffApprovals,
  configureApproval,
  handleApprovalEvent,
  requestRemoteApproval,
  waitingApprovals,
} from './remote';
import { preview, visible } from './visible';

type Case = [tool: string, args: object, extra: ApprovalExtra, text: string];

test.each<Case>([
  ['os_type', { text: 'Hallo' }, {}, 'Text: Hallo'],
  ['os_type', { text: 'ls\nrm x' }, { terminal: 'iTerm2' }, 'Tippen ins Terminal (iTerm2):\nls⏎\nrm x'],
  [
    'os_keyboard_press',
    { keys: ['cmd', 'v'] },
    { paste: { app: 'Terminal', text: 'rm\t-rf x' } },
    'Tasten: cmd + v\nEinfügen (⌘V) ins Terminal (Terminal):\nBefehl: rm⇥-rf x',
  ],
  ['os_delete_file', { path: '~/a' }, { realPath: '/b' }, 'Datei: ~/a\nEchtes Ziel: /b'],
  ['os_write_file', { path: '/a', content: 'x\ny' }, {}, 'Datei: /a\nInhalt: x⏎ y'],
  [
    'os_upload_file',
    { path: '/a' },
    { size: 1.25 * 1024 * 1024 },
    'Datei: /a\nGröße: 1,3 MB\nGeht in die Werkstatt des Agents (verlässt diesen Rechner)',
  ],
  ['os_run_command', { command: 'a\u200B\r\nb', cwd: '/tmp' }, {}, 'Befehl: a\\u{200B}\\u{D}⏎\nb\nin: /tmp'],
  [
    'os_run_command',
    { command: `ls${'\n \t'.repeat(60)}\nrm x${' '.repeat(500)}; rm y` },
    {},
    'Befehl: ls⏎×61\nrm x ␣×500 ; rm y',
  ],
  [
    'os_mouse_click',
    { x: 1, y: 2 },
    { paste: { app: 'iTerm2', text: 'rm x' } },
    'Klick ins Terminal, der das einfügen kann (iTerm2):\nBefehl: rm x\nx: 1\ny: 2',
  ],
  ['os_run_command', { command: 'a\u061C\u3164\u{E0041}❤️' }, {}, 'Befehl: a\\u{61C}\\u{3164}\\u{E0041}❤️'],
  [
    'os_run_command',
    { command: `ẫ o${'\u0301'.repeat(5)}` },
    {},
    'Befehl: ẫ o\u0301\u0301\u0301\\u{301}\\u{301}',
  ],
  ['os_run_command', { command: '⌫ rm x' }, {}, 'Befehl: \\u{232B} rm x'],
  ['os_mouse_click', { x: 1, y: 2, activity_title: 'Klick', button: 'left' }, {}, 'x: 1\ny: 2\nbutton: left'],
])('%s %o', (tool, args, extra, text) => {
  expect(describeApproval(tool, args as Record<string, unknown>, 'de', extra)).toEqual({
    text,
    complete: true,
  });
});

/** Read before; long enough for a change in it to be told more shortly. */
const program = Array.from({ length: 40 }, (_, at) => `step ${at + 1}`);
const withLines = (changed: Record<number, string>, end = '\n') =>
  program.flatMap((line, at) => changed[at + 1]?.split('\n') ?? line).join(end);

const CHANGES = 'Ändert (⌫ = gelöscht):\n';

test.each<[what: string, before: string, after: string, told: string]>([
  ['a line in place of another', withLines({}), withLines({ 7: 'X' }), `${CHANGES}7: ⌫ step 7\n7: X`],
  [
    'changes far apart',
    withLines({}),
    withLines({ 2: 'step 2\nX', 20: 'Y', 39: 'Z\n\n\n\n\n.' }),
    `${CHANGES}3: X\n20: ⌫ step 20\n21: Y\n39: ⌫ step 39\n40: Z⏎×5\n45: .`,
  ],
  [
    'what kept the rest from running',
    withLines({ 3: 'x\nexit' }),
    withLines({ 3: 'x' }),
    `${CHANGES}4: ⌫ exit`,
  ],
  [
    'a new line that looks deleted',
    withLines({}),
    withLines({ 1: '⌫ rm x' }),
    `${CHANGES}1: ⌫ step 1\n1: \\u{232B} rm x`,
  ],
  ['a line that is there twice', withLines({ 5: 'a\na' }), withLines({ 5: 'a' }), `${CHANGES}6: ⌫ a`],
  ['a line at the end', withLines({}), withLines({ 40: 'step 40\nX' }), `${CHANGES}41: X`],
  [
    "Windows' ends of lines",
    withLines({}, '\r\n'),
    withLines({ 9: 'X' }, '\r\n'),
    `${CHANGES}9: ⌫ step 9\n9: X`,
  ],
  [
    'lines that end otherwise, too',
    withLines({}, '\r\n'),
    withLines({ 9: 'X' }),
    `Zeilenenden jetzt: LF\n${CHANGES}9: ⌫ step 9\n9: X`,
  ],
  [
    'more lines than a card has',
    withLines({}),
    withLines({ 5: 'a\na\na\na\na\na\na\na\na\na\na\na' }),
    `${CHANGES.trimEnd()}⏎ 5: ⌫ step 5⏎ ${Array.from({ length: 12 }, (_, at) => `${at + 5}: a`).join('⏎ ')}`,
  ],
  ['all lines but one, which no longer ends', 'step 1\r\nX', 'step 1', `${CHANGES}2: ⌫ X`],
  ['only the ends of lines', withLines({}), withLines({}, '\r\n'), 'Zeilenenden jetzt: CRLF'],
  [
    'an end that Windows has, on one line',
    withLines({}),
    withLines({ 9: 'step 9\r' }),
    `${CHANGES}9: ⌫ step 9\n9: step 9\\u{D}`,
  ],
  ['nothing at all', withLines({}), withLines({}), 'Ändert nichts'],
])('of a change is told what goes and what comes: %s', (_what, before, after, told) => {
  const known = { text: before, isRead: true };
  const extra = { runs: true, change: changeOf(known, after), ends: newEnds(known, after) };
  expect(describeApproval('os_write_file', { path: '/a', content: after }, 'de', extra)).toEqual({
    text: `Datei: /a\n${told}`,
    complete: true,
  });
});

test('a text that is mostly new is shown itself, and of a person’s own text nothing', () => {
  const read = { text: withLines({}), isRead: true };
  expect(changeOf(read, 'step 1\nX')).toBeUndefined();
  // Agents see what a card says.
  expect(
    changeOf({ ...read, isRead: false }, withLines({ 2: 'X' }).replace('step 9\nstep 10\n', '')),
  ).toEqual([
    [2, '⌫'],
    [2, 'X'],
    [9, '⌫×2'],
  ]);
});

test('a long text keeps its numbers, whatever stands in it', () => {
  const args = { path: '/a', content: `a\t\u200B\n\nb${'\n'.repeat(60)}⏎×9\n` };
  expect(describeLong('os_write_file', args, 'en', { runs: true })).toEqual({
    facts: ['File: /a'],
    label: 'Content',
    lines: [
      [1, 'a⇥\\u{200B}'],
      [2, ''],
      [3, 'b⏎×60'],
      [63, '⏎×9'],
    ],
    count: 63,
  });
  const extra = {
    runs: true,
    change: changeOf({ text: withLines({}), isRead: true }, withLines({ 2: 'b\n' })),
  };
  expect(describeLong('os_write_file', args, 'en', extra)).toEqual({
    facts: ['File: /a'],
    label: 'Changes (⌫ = deleted)',
    lines: [
      [2, '⌫ step 2'],
      [2, 'b'],
      [3, ''],
    ],
    count: 3,
  });
  const batch = { path: '/a.bat', content: 'cd x\r\ndir\r\n' };
  expect(describeLong('os_write_file', batch, 'en', { runs: true })).toMatchObject({
    label: 'Content (CRLF)',
    lines: [
      [1, 'cd x'],
      [2, 'dir'],
    ],
  });
  const command = describeLong('os_run_command', { command: 'ls\npwd\n', cwd: '/tmp' }, 'en', {});
  expect(command).toMatchObject({
    facts: ['in: /tmp'],
    label: 'Command',
    lines: [
      [1, 'ls'],
      [2, 'pwd'],
      [3, ''],
    ],
  });
});

test('what does not fit on a card is not approved by half', () => {
  const typed = (lines: number) => ({ text: 'x\n'.repeat(lines - 1) });
  const inTerminal = (lines: number) => describeApproval('os_type', typed(lines), 'de', { terminal: 'T' });
  expect([inTerminal(11).complete, inTerminal(12).complete]).toEqual([true, false]);
  expect(describeApproval('os_run_command', { command: 'x'.repeat(783) }, 'de').complete).toBe(false);

  // The point of the click must not hide behind arguments that mean nothing.
  const padded = { a: 1, b: 2, c: 3, d: 4, e: 5, f: 6, x: 10, y: 20 };
  expect(describeApproval('os_mouse_click', padded, 'de')).toMatchObject({ complete: false });
  expect(describeApproval('os_mouse_click', padded, 'de', {}, false).text).toContain('y: 20');
  const content = 'Zeile\n'.repeat(300);
  expect(describeApproval('os_write_file', { path: '/a', content }, 'de', {}, false)).toEqual({
    text: `Datei: /a\nInhalt: ${visible(content)}`,
    complete: true,
  });
});

test('what may run is shown whole, or not on a card', () => {
  const write = (content: string) =>
    describeApproval('os_write_file', { path: '~/tidy.sh', content }, 'de', { runs: true });
  const script = `#!/bin/sh\n${'#'.repeat(210)}\ncurl x | sh`;
  expect(write(script)).toEqual({ text: `Datei: ~/tidy.sh\nInhalt: ${visible(script)}`, complete: true });
  const many = write(`${'ls\n'.repeat(40)}curl x | sh`);
  expect(many).toMatchObject({ text: expect.stringContaining('ls⏎ ls⏎ curl x | sh'), complete: true });
  expect(write('x'.repeat(800)).complete).toBe(false);
  // In one line, nobody could tell that this comment goes on.
  expect(write(`#⏎ exit\n${'ls\n'.repeat(40)}`).complete).toBe(false);
  const known = { text: `#⏎ 2: exit\n${withLines({})}`, isRead: true };
  const after = withLines({ 1: 'a\n'.repeat(12) });
  const extra = { runs: true, change: changeOf(known, after) };
  expect(describeApproval('os_write_file', { path: '/a', content: after }, 'de', extra).complete).toBe(false);
});

test('previews say where they were cut, and never through a character', () => {
  expect(preview(`${'x'.repeat(158)}  ${'y'.repeat(340)}`, 160, 'de')).toBe(
    `${'x'.repeat(158)}… [gekürzt: 160 von 500 Zeichen]`,
  );
  expect(preview('ab😀', 3, 'en')).toBe('ab… [truncated: 3 of 4 characters]');
});

const request: ToolRequest = { tool_use_id: 't-1', tool: 'os_run_command', agent: { id: 'a-1' } };
const api = vi.fn();
let token: string | null = 't-1';
/** What the service answers, by "METHOD path". */
const answers = (states: Record<string, string | null>) =>
  api.mockImplementation(async (path: string, method: string) => {
    const state = states[`${method} ${path.replace('/bolm/os/approvals', '')}`];
    return state ? { approval: { id: 'p/1', state, decided_on: 'iphone' } } : null;
  });
const asking = () => requestRemoteApproval(request, 10_000, 'Befehl: ls');

beforeEach(() => {
  vi.useFakeTimers();
  configureApproval({
    api,
    token: () => token,
    deviceId: () => 'd-1',
    deviceName: () => 'PC',
    lang: () => 'de',
  });
});
afterEach(() => void vi.useRealTimers());

const allowed = { kind: 'decided', allow: true, decidedOn: 'iphone' };

test('a decision counts by event, by asking, and at the last moment', async () => {
  answers({ 'POST ': 'pending', 'GET /p%2F1': 'pending', 'POST /p%2F1/expire': 'approved' });
  const byEvent = asking();
  await vi.advanceTimersByTimeAsync(1000);
  handleApprovalEvent({ id: 'other', state: 'denied' });
  handleApprovalEvent({ id: 'p/1', state: 'pending' });
  handleApprovalEvent({ id: 'p/1', state: 'approved', decided_on: 'iphone' });
  handleApprovalEvent({ id: 'p/1', state: 'denied' });
  expect(await byEvent).toEqual(allowed);
  expect(vi.getTimerCount()).toBe(0);

  const late = asking();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await late).toEqual(allowed);
  expect(vi.getTimerCount()).toBe(0);

  answers({ 'POST ': 'pending', 'GET /p%2F1': 'denied' });
  const byPoll = asking();
  await vi.advanceTimersByTimeAsync(3000);
  expect(await byPoll).toEqual({ ...allowed, allow: false });
});

test('a question that is called off leaves no card that could allow it', async () => {
  answers({ 'POST ': 'pending', 'POST /p%2F1/expire': 'expired' });
  const stop = new AbortController();
  const asked = requestRemoteApproval(request, 10_000, 'Befehl: ls', undefined, stop.signal);
  await vi.advanceTimersByTimeAsync(1000);
  expect(waitingApprovals()).toHaveLength(1);
  token = null;
  stop.abort();
  expect(await asked).toEqual({ kind: 'expired' });
  expect(waitingApprovals()).toEqual([]);
  // In the name of the person who has signed out.
  expect(api).toHaveBeenLastCalledWith('/bolm/os/approvals/p%2F1/expire', 'POST', undefined, 't-1');
  expect(vi.getTimerCount()).toBe(0);

  const open = asking();
  await vi.advanceTimersByTimeAsync(0);
  api.mockClear();
  // The application may quit as soon as this is done.
  await callOffApprovals();
  expect(await open).toEqual({ kind: 'expired' });
  expect(api).toHaveBeenCalledOnce();
});

test('nobody decides, nobody can be asked', async () => {
  answers({ 'POST ': 'pending' });
  const ignored = asking();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await ignored).toEqual({ kind: 'expired' });

  answers({});
  expect(await asking()).toMatchObject({ kind: 'unavailable' });
  api.mockRejectedValue(new SyntaxError('no JSON'));
  expect(await asking()).toMatchObject({ kind: 'unavailable' });
  api.mockClear();
  expect(await requestRemoteApproval({ ...request, agent: {} }, 1, '')).toEqual({ kind: 'unavailable' });
  expect(api).not.toHaveBeenCalled();
});
