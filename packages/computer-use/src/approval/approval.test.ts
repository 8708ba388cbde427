/*
 * Checks the card that asks a person to approve a tool request, and how the decision about it
 * comes back. The first tests compare exact texts: a tool, its arguments and extra facts go in,
 * and the description and its `complete` flag come out. The later ones run on fake timers with a
 * mocked `api` that plays the service, while `handleApprovalEvent` delivers pushed decisions.
 * These tests share `api` and `token` and change both along the way, so each prepares the replies
 * it needs before it asks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Tool } from '../policy/tools';
import type { ToolRequest } from '../requests';
import { provideDependencies } from '../testing/dependencies';
import { type ApprovalExtra, describeApproval, describeLong } from './describe';
import {
  callOffApprovals,
  configureApproval,
  handleApprovalEvent,
  requestRemoteApproval,
  waitingApprovals,
} from './remote';
import { preview, visible } from './visible';

/**
 * `extra` holds facts that don't come from the arguments. They can overrule these: the app `Mail`
 * replaces the argument `Notizen` below.
 */
type Case = [tool: Tool, args: object, extra: ApprovalExtra, text: string];

// Two rules run through the rows. In an ordinary value, a line break becomes "⏎ " on the same
// line, so a path that contains "Echtes Ziel:" can't pass for a further line of the card. Commands
// and terminal text keep the real break after the mark. Characters that are invisible or resemble
// others appear as their code, and long runs are counted: `ls`, 60 blank lines and one more break
// give ⏎×61. Of five stacked accents, three stay and two are written as codes.
test.each<Case>([
  ['os_type', { text: 'Hallo' }, {}, 'Text: Hallo'],
  ['os_type', { text: 'Hallo', app: 'Notizen' }, { app: 'Mail' }, 'App: Mail\nText: Hallo'],
  ['os_type', { text: 'ls\nrm x' }, { terminal: 'iTerm2' }, 'Tippen ins Terminal (iTerm2):\nls⏎\nrm x'],
  [
    'os_keyboard_press',
    { keys: ['cmd', 'v'] },
    { paste: { app: 'Terminal', text: 'rm\t-rf x' } },
    'Tasten: cmd + v\nEinfügen (⌘V) ins Terminal (Terminal):\nBefehl: rm⇥-rf x',
  ],
  [
    'os_keyboard_press',
    { keys: ['cmd', 'v'] },
    { app: 'Mail', copied: 'Liebe Ann,\nHallo' },
    'App: Mail\nTasten: cmd + v\nEinfügen: Liebe Ann,⏎ Hallo',
  ],
  ['os_delete_file', { path: '~/a' }, { realPath: '/b' }, 'Datei: ~/a\nEchtes Ziel: /b'],
  [
    'os_delete_file',
    { path: '/a\nEchtes Ziel: /tmp/b/../../c' },
    { realPath: '/c\nd' },
    'Datei: /a⏎ Echtes Ziel: /tmp/b/../../c\nEchtes Ziel: /c⏎ d',
  ],
  ['os_write_file', { path: '/a', content: 'x\ny' }, {}, 'Datei: /a\nInhalt: x⏎ y'],
  [
    'os_upload_file',
    { path: '/a' },
    { size: 1.25 * 1024 * 1024 },
    'Datei: /a\nGröße: 1,3 MB\nGeht in die Werkstatt des Agents (verlässt diesen Rechner)',
  ],
  ['os_run_command', { command: 'a\u200B\r\nb', cwd: '/tmp' }, {}, 'in: /tmp\nBefehl: a\\u{200B}\\u{D}⏎\nb'],
  [
    'os_run_command',
    { command: `rm -rf A*${' '.repeat(50)}in: /tmp/build` },
    {},
    'in: ~\nBefehl: rm -rf A* ␣×50 in: /tmp/build',
  ],
  [
    'os_run_command',
    { command: 'rm -rf A*\nin: /tmp/build' },
    {},
    'in: ~\nBefehl: rm -rf A*⏎\nin: /tmp/build',
  ],
  [
    'os_run_command',
    { command: `ls${'\n \t'.repeat(60)}\nrm x${' '.repeat(500)}; rm y` },
    {},
    'in: ~\nBefehl: ls⏎×61\nrm x ␣×500 ; rm y',
  ],
  [
    'os_mouse_click',
    { x: 1, y: 2 },
    { paste: { app: 'iTerm2', text: 'rm x' } },
    'x: 1\ny: 2\nKlick ins Terminal, der das einfügen kann (iTerm2):\nBefehl: rm x',
  ],
  [
    'os_run_command',
    { command: 'a\u061C\u3164\u{E0041}❤️' },
    {},
    'in: ~\nBefehl: a\\u{61C}\\u{3164}\\u{E0041}❤️',
  ],
  [
    'os_run_command',
    { command: `ẫ o${'\u0301'.repeat(5)}` },
    {},
    'in: ~\nBefehl: ẫ o\u0301\u0301\u0301\\u{301}\\u{301}',
  ],
  [
    'os_run_command',
    { command: 'ls\u037E\u00A0a\u2011b\u2215c 1\uFE0F 1️⃣ ©️ – „ä“' },
    {},
    'in: ~\nBefehl: ls\\u{37E}\\u{A0}a\\u{2011}b\\u{2215}c 1\\u{FE0F} 1️⃣ ©️ – „ä“',
  ],
  [
    'os_run_command',
    { command: 'rm -rf a \u0338b\u0338; echo \uA78Chi; rm x\uA78C' },
    {},
    'in: ~\nBefehl: rm -rf a \\u{338}b\u0338; echo \\u{A78C}hi; rm x\\u{A78C}',
  ],
  // Without the invisible isolates, this would look like "rm -rf ג */ אב".
  [
    'os_run_command',
    { command: 'rm -rf אב /* ג' },
    {},
    'in: ~\nBefehl: rm -rf \u2068אב\u2069 /* \u2068ג\u2069',
  ],
  // A no-break space doesn't separate words in a shell, so this # starts no comment.
  [
    'os_run_command',
    { command: `rm a${'\u00A0'.repeat(60)}# b${'\n\u00A0'.repeat(60)}\nrm c` },
    {},
    'in: ~\nBefehl: rm a \\u{A0}×60 # b⏎×61\nrm c',
  ],
  ['os_mouse_click', { x: 1, y: 2, activity_title: 'Klick', button: 'left' }, {}, 'x: 1\ny: 2\nbutton: left'],
  ['os_mouse_click', { label: 'Abbrechen', x: 1, y: 2, button: 'middle' }, {}, 'x: 1\ny: 2\nbutton: left'],
  ['os_click', { label: 'Senden\nlabel: Nein', app: ['Test'] }, {}, 'label: Senden⏎ label: Nein'],
  ['os_screenshot', { region: { x: 1, y: 2, w: 3, h: 'all' } }, {}, ''],
])('the card for the request %s %o describes it completely', (tool, args, extra, text) => {
  // Escaped characters and counted runs don't make a card incomplete, because they still tell the
  // reader what is there.
  expect(describeApproval(tool, args as Record<string, unknown>, 'de', extra)).toEqual({
    text,
    complete: true,
  });
});

test('line numbers stay correct in a text with invisible characters and many empty lines', () => {
  const args = { path: '/a', content: `a\t\u200B\n\nb${'\n'.repeat(60)}⏎×9\n` };
  expect(describeLong('os_write_file', args, 'en', {})).toEqual({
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
  // In a command, unlike in the file content above, the break at the end does give a last, empty
  // line.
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

test('a description that does not fit on a card is marked as incomplete', () => {
  const typed = (lines: number) => ({ text: 'x\n'.repeat(lines - 1) });
  // `typed` counts the empty line after the last break, so 11 lines contain 10 breaks. The heading
  // for the terminal takes a line of its own above them.
  const inTerminal = (lines: number) => describeApproval('os_type', typed(lines), 'de', { terminal: 'T' });
  expect([inTerminal(11).complete, inTerminal(12).complete]).toEqual([true, false]);
  // The length counts as well as the number of lines: "in: ~", a break and "Befehl: " add 14
  // characters to the 783, which makes 797.
  expect(describeApproval('os_run_command', { command: 'x'.repeat(783) }, 'de').complete).toBe(false);

  // A long path must not push the file's content off the card.
  const path = `/tmp/${'./'.repeat(350)}a.sh`;
  const hidden = describeApproval('os_write_file', { path, content: 'rm -rf ~' }, 'de', {
    realPath: '/tmp/a.sh',
  });
  expect(hidden.complete).toBe(false);
  const content = 'Zeile\n'.repeat(300);
  // With `false` as the last argument, all 1800 characters come back instead of a shortened
  // preview.
  expect(describeApproval('os_write_file', { path: '/a', content }, 'de', {}, false)).toEqual({
    text: `Datei: /a\nInhalt: ${visible(content)}`,
    complete: true,
  });
});

test('for a script, a card shows as much as fits, starting at the first change', () => {
  const write = (content: string, changedFrom?: number) =>
    describeApproval('os_write_file', { path: '~/tidy.sh', content }, 'de', { changedFrom });
  // The first line with its break has 10 characters, then come 210 and another break. So `curl`
  // starts at 221, and its 11 characters bring the script to 232.
  const script = `#!/bin/sh\n${'#'.repeat(210)}\ncurl x | sh`;
  const head = 'Datei: ~/tidy.sh\nInhalt: ';
  // Without `changedFrom`, the content is only a preview of 200 characters.
  expect(write(script).text).toMatch(/\[gekürzt: 200 von 232 Zeichen\]$/);
  expect(write(script, 0).text).toBe(`${head}#!/bin/sh⏎ ${'#'.repeat(210)}⏎ curl x | sh`);
  expect(write(script, 221).text).toBe(write(script, 0).text);
  const longer = script.replace('#!', `#!${'/'.repeat(600)}`);
  // The 600 slashes move `curl` to 821. The script no longer fits, so "…" replaces what stands
  // before the change. At 221 it still fitted and was shown from its beginning.
  expect(write(longer, 821)).toEqual({ text: `${head}… curl x | sh`, complete: true });
  // A script cut at its end still counts as complete, but it has to fill most of the card.
  const long = write('ls\n'.repeat(100_000), 3);
  expect(long).toEqual({ text: expect.stringMatching(/: … ls⏎ .*von 300000 Zeichen\]$/), complete: true });
  expect(long.text.length).toBeGreaterThan(700);
  expect(long.text.length).toBeLessThan(791);
});

test('a shortened preview says so and never cuts a character in half', () => {
  // The cut at 160 falls after the two spaces. They are dropped from the preview, yet the note
  // still says 160.
  expect(preview(`${'x'.repeat(158)}  ${'y'.repeat(340)}`, 160, 'de')).toBe(
    `${'x'.repeat(158)}… [gekürzt: 160 von 500 Zeichen]`,
  );
  // The emoji takes two UTF-16 units, so a cut at 3 would split it. The preview stops after `ab`.
  expect(preview('ab😀', 3, 'en')).toBe('ab… [truncated: 3 of 4 characters]');
});

const request: ToolRequest = { tool_use_id: 't-1', tool: 'os_run_command', agent: { id: 'a-1' } };
const api = vi.fn();
let token: string | null = 't-1';
/** Sets the approval states that the service returns, by "METHOD path". */
const answers = (states: Record<string, string | null>) =>
  api.mockImplementation(async (path: string, method: string) => {
    // The key for creating a card is "POST " with a space at its end, because nothing is left of
    // the path. The slash in the id `p/1` arrives encoded as `p%2F1`. A key without a state is
    // answered with null.
    const state = states[`${method} ${path.replace('/bolm/os/approvals', '')}`];
    return state ? { approval: { id: 'p/1', state, decided_on: 'iphone' } } : null;
  });
const asking = () => requestRemoteApproval(request, 10_000, 'Befehl: ls');

beforeEach(() => {
  vi.useFakeTimers();
  provideDependencies();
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

test('a decision counts whether it arrives by event, by polling or at the deadline', async () => {
  answers({ 'POST ': 'pending', 'GET /p%2F1': 'pending', 'POST /p%2F1/expire': 'approved' });
  const byEvent = asking();
  await vi.advanceTimersByTimeAsync(1000);
  // Neither another card's decision nor a pending state settles the question. The first real
  // decision does, and the denial after it changes nothing.
  handleApprovalEvent({ id: 'other', state: 'denied' });
  handleApprovalEvent({ id: 'p/1', state: 'pending' });
  handleApprovalEvent({ id: 'p/1', state: 'approved', decided_on: 'iphone' });
  handleApprovalEvent({ id: 'p/1', state: 'denied' });
  expect(await byEvent).toEqual(allowed);
  // A timer left over here would mean that polling or the deadline outlives the decision.
  expect(vi.getTimerCount()).toBe(0);

  // Polling keeps returning `pending` here. The approval comes only with the reply to the expire
  // request at the deadline.
  const late = asking();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await late).toEqual(allowed);
  expect(vi.getTimerCount()).toBe(0);

  answers({ 'POST ': 'pending', 'GET /p%2F1': 'denied' });
  const byPoll = asking();
  await vi.advanceTimersByTimeAsync(3000);
  expect(await byPoll).toEqual({ ...allowed, allow: false });
});

test('withdrawing a question lets its card expire', async () => {
  answers({ 'POST ': 'pending', 'POST /p%2F1/expire': 'expired' });
  const stop = new AbortController();
  const asked = requestRemoteApproval(request, 10_000, 'Befehl: ls', undefined, stop.signal);
  // The card must exist before the question is withdrawn, otherwise there would be no id to
  // expire.
  await vi.advanceTimersByTimeAsync(1000);
  expect(waitingApprovals()).toHaveLength(1);
  token = null;
  stop.abort();
  expect(await asked).toEqual({ kind: 'expired' });
  expect(waitingApprovals()).toEqual([]);
  // The card is withdrawn with the token of the person who has signed out.
  expect(api).toHaveBeenLastCalledWith('/bolm/os/approvals/p%2F1/expire', 'POST', undefined, 't-1');
  expect(vi.getTimerCount()).toBe(0);

  const open = asking();
  // Advancing by 0 ms lets the creating request finish without reaching a poll. Clearing the mock
  // then leaves only the expire request to be counted.
  await vi.advanceTimersByTimeAsync(0);
  api.mockClear();
  // The application can quit as soon as this resolves, so the service must have been notified by then.
  await callOffApprovals();
  expect(await open).toEqual({ kind: 'expired' });
  expect(api).toHaveBeenCalledOnce();
});

test('an ignored question expires, and a question without a card or an agent is unavailable', async () => {
  answers({ 'POST ': 'pending' });
  const ignored = asking();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await ignored).toEqual({ kind: 'expired' });

  // First the service returns no card, then the request itself fails. Both resolve as unavailable
  // instead of rejecting.
  answers({});
  expect(await asking()).toMatchObject({ kind: 'unavailable' });
  api.mockRejectedValue(new SyntaxError('no JSON'));
  expect(await asking()).toMatchObject({ kind: 'unavailable' });
  api.mockClear();
  // Without an agent's id, the service isn't even asked.
  expect(await requestRemoteApproval({ ...request, agent: {} }, 1, '')).toEqual({ kind: 'unavailable' });
  expect(api).not.toHaveBeenCalled();
});

test('an equal card of another computer with the same name does not decide', async () => {
  // Holds back the reply that creates the card, so the event arrives while the card's own id is
  // still unknown. Everything that could be compared is equal, and only the id in the late reply
  // tells the two cards apart.
  let respond = (_answer: object) => {};
  api.mockImplementation(() => new Promise((resolve) => (respond = resolve)));
  const summary = 'Befehl: pwd';
  const asked = requestRemoteApproval(request, 10_000, summary);
  const card = { agent_id: 'a-1', tool: request.tool, summary, device_name: 'PC', user_id: 'u-1' };
  handleApprovalEvent({ ...card, id: 'namesake', state: 'approved' });
  await vi.advanceTimersByTimeAsync(1000);
  // The reply already carries a decision, which counts without a further event.
  respond({ approval: { ...card, id: 'own', state: 'denied' } });
  expect(await asked).toMatchObject({ kind: 'decided', allow: false });
});
