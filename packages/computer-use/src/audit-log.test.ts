/*
 * Runs the audit log against a real file and checks what it keeps, returns and deletes.
 * `startWith` puts a file on the disk and loads a fresh copy of the module, so entries, flags and
 * queued writes don't carry over between tests. The variable `person` decides who is signed in,
 * and a test may change it halfway. Adding an entry resolves before the file is written, so checks
 * of the file after an addition poll with `vi.waitFor`; `clearAuditLog` waits for its own first
 * write attempt.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';

const entry = (tool: string, args: Record<string, unknown> = {}) => ({
  tool,
  args,
  agentId: 'a-1',
  agentName: 'Nora',
  runId: null,
  approved: true,
  approvalMethod: 'auto' as const,
});

let log: typeof import('./audit-log');
let person: string;

/** Simulates a start of the application with this log file on the disk. */
async function startWith(file?: string, firstUserId = 'mira') {
  // The previous log may still be writing.
  await log?.clearAuditLog();
  // The log lives in module variables and is read from the disk once per module instance, so a
  // restart needs a new import.
  vi.resetModules();
  log = await import('./audit-log');
  const { provideDependencies } = await import('./testing/dependencies');
  // `getPerson` reads the variable at the time of the call, so assigning `person` is enough to
  // switch accounts. Old entries without a `userId` count as those of `firstUserId`.
  provideDependencies({ host: { getPerson: () => person } as never }, { device: { firstUserId } });
  mkdirSync(dirname(log.auditLogFile()), { recursive: true });
  // Importing the module reads nothing yet. The first call that needs the log loads this file.
  if (file !== undefined) writeFileSync(log.auditLogFile(), file);
}
const inFile = () => JSON.parse(readFileSync(log.auditLogFile(), 'utf8')) as { tool: string }[];
const toolsInFile = () => inFile().map(({ tool }) => tool);

beforeEach(() => {
  person = 'mira';
  return startWith('[]');
});

test('entries added at the same time are all kept, in order', async () => {
  const heard: unknown[] = [];
  log.onAuditEntry((heardEntry) => heard.push([heardEntry.tool, heardEntry.durationMs]));
  // Both calls wait for the same loading promise and go on in the order they were made.
  const [first] = await Promise.all([
    log.addAuditEntry(entry('os_click')),
    log.addAuditEntry(entry('os_scroll')),
  ]);
  // Finishing replaces the entry in its place, so `os_click` stays the older one, but listeners
  // hear it a second time.
  await log.finishAuditEntry(first.id, { durationMs: 5, error: 'nein' });
  expect(heard).toEqual([
    ['os_click', undefined],
    ['os_scroll', undefined],
    ['os_click', 5],
  ]);
  expect((await log.getRecentEntries(1)).map(({ tool }) => tool)).toEqual(['os_scroll']);
  await vi.waitFor(() => expect(inFile()[0]).toMatchObject({ durationMs: 5, error: 'nein' }));
  expect(toolsInFile()).toEqual(['os_click', 'os_scroll']);
});

test('typed text is never stored, and other long text is shortened', async () => {
  const typed = await log.addAuditEntry(entry('os_type', { text: 'geheim', app: 'Editor' }));
  expect(typed.args).toEqual({ text_length: 6, app: 'Editor' });
  // One character over the limit of 300. The note gives the full length.
  const ran = await log.addAuditEntry(entry('os_run_command', { command: 'x'.repeat(301) }));
  expect(ran.args.command).toBe(`${'x'.repeat(300)}… (301 Zeichen)`);
  const pressed = await log.addAuditEntry(
    entry('os_keyboard_press', { keys: ['cmd', 'c'], more: Array(5000).fill(1) }),
  );
  // As JSON, the list has 5000 digits, 4999 commas and 2 brackets, so 10001 characters. The short
  // list of keys stays a list.
  expect(pressed.args).toEqual({ keys: ['cmd', 'c'], more: expect.stringContaining('… (10001 Zeichen)') });
  const unknown = await log.addAuditEntry(entry('x'.repeat(1000)));
  expect(unknown.tool).toBe(`${'x'.repeat(100)}… (1000 Zeichen)`);
});

test('loading an old file drops typed text and invalid entries, and keeps the rest', async () => {
  const old = { ...entry('os_type', { text: 'geheim' }), id: '1', timestamp: '' };
  // Dropped are null, the string and the entry without `args`. The two others stay, and the typed
  // one comes second because the newest is returned first.
  await startWith(JSON.stringify([null, old, 'x', { tool: 'os_click' }, { ...old, tool: 'os_click' }]));
  const [, kept] = await log.getRecentEntries();
  expect(kept?.args).toEqual({ text_length: 6 });
  expect(await log.getRecentEntries()).toHaveLength(2);
});

test('fields of an old file that the page could not show are read as JSON', async () => {
  // Turning this object into a string throws, because its `toString` isn't a function.
  const odd = { toString: 1 };
  const old = { ...entry('os_click', { label: odd }), id: '1', agentName: odd, error: odd, timestamp: null };
  await startWith(JSON.stringify([old]));
  const text = JSON.stringify(odd);
  expect(await log.getRecentEntries()).toEqual([{ ...old, agentName: text, error: text }]);
});

// The first is valid JSON but no list, the second is cut off. Both must end up in the renamed
// copy.
test.each(['{}', '[{"tool":'])('an unreadable file (%s) is renamed before it is replaced', async (broken) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  await startWith(broken);
  await log.addAuditEntry(entry('os_click'));
  await vi.waitFor(() => expect(toolsInFile()).toEqual(['os_click']));
  expect(readFileSync(`${log.auditLogFile()}.broken`, 'utf8')).toBe(broken);
  // The renamed copy may hold the person's entries too, so clearing has to delete it.
  await log.clearAuditLog();
  expect(existsSync(`${log.auditLogFile()}.broken`)).toBe(false);
});

test('clearing the log also removes entries that are still being read from the disk', async () => {
  await startWith(JSON.stringify([{ ...entry('os_old'), id: '1', timestamp: '' }]));
  // Not awaited, so that clearing starts before the file is read. Loading must then drop the
  // entries of people who were cleared meanwhile.
  const reading = log.getRecentEntries();
  await log.clearAuditLog();
  expect(await reading).toEqual([]);
  expect(readFileSync(log.auditLogFile(), 'utf8')).toBe('[]');
  expect(readdirSync(dirname(log.auditLogFile()))).not.toContain('os-mode-audit.json.new');
});

test('each person sees and clears only their own entries', async () => {
  const tools = async () => (await log.getRecentEntries()).map(({ tool }) => tool);
  await startWith(JSON.stringify([{ ...entry('os_before'), id: '1', timestamp: '' }]));
  await log.addAuditEntry(entry('os_click'));
  person = 'tom';
  expect(await tools()).toEqual([]);
  await log.addAuditEntry(entry('os_scroll'));
  expect(await tools()).toEqual(['os_scroll']);
  await log.clearAuditLog();
  person = 'mira';
  expect(await tools()).toEqual(['os_click', 'os_before']);
  // The file holds both people's entries, oldest first, unlike the list returned above.
  expect(toolsInFile()).toEqual(['os_before', 'os_click']);
});

test('old entries without an owner are deleted if nobody was signed in at the update', async () => {
  const old = { ...entry('os_before'), id: '1', timestamp: '' };
  await startWith(JSON.stringify([old, { ...old, tool: 'os_click', userId: 'tom' }]), 'nobody');
  expect(await log.getRecentEntries()).toEqual([]);
  // Nothing was added here: loading itself queues a write when it drops entries. Tom's entry stays
  // although Mira is signed in.
  await vi.waitFor(() => expect(toolsInFile()).toEqual(['os_click']));
});

test("deleting an account deletes its entries, and later ones aren't stored", async () => {
  await log.addAuditEntry(entry('os_click'));
  await log.forgetAuditLog();
  // This still resolves, but writing leaves out the entries of deleted owners.
  await log.addAuditEntry(entry('os_scroll'));
  person = 'tom';
  await log.addAuditEntry(entry('os_type'));
  await vi.waitFor(() => expect(toolsInFile()).toEqual(['os_type']));
});

test('an entry belongs to the person who was signed in when its request started', async () => {
  const { runForCurrentOwner } = await import('./device/owner');
  let signedOut = () => {};
  const over = new Promise<void>((done) => (signedOut = done));
  // The request starts as Mira's and stays open until `signedOut` is called, when Tom is already
  // signed in.
  const asked = runForCurrentOwner(() => over.then(() => log.addAuditEntry(entry('os_read_file'))));
  person = 'tom';
  signedOut();
  await asked;
  expect(await log.getRecentEntries()).toEqual([]);
});

test('a log that was cleared on a full disk stays cleared', async () => {
  await log.addAuditEntry(entry('os_click'));
  await vi.waitFor(() => expect(toolsInFile()).toEqual(['os_click']));
  const file = log.auditLogFile();
  // A directory at the path of the temporary file makes writing fail, even after the old log was
  // deleted to make room.
  mkdirSync(`${file}.new`);
  await log.clearAuditLog();
  expect(existsSync(file)).toBe(false);
  rmdirSync(`${file}.new`);
  await vi.waitFor(() => expect(inFile()).toEqual([]));
});

test('a full log drops its oldest entry', async () => {
  const many = Array.from({ length: 2000 }, (_, n) => ({ ...entry(`os_${n}`), id: `${n}`, timestamp: '' }));
  await startWith(JSON.stringify(many));
  await log.addAuditEntry(entry('os_new'));
  await vi.waitFor(() => expect(toolsInFile().at(-1)).toBe('os_new'));
  expect([toolsInFile().length, toolsInFile()[0]]).toEqual([2000, 'os_1']);
});

/**
 * The path differs with `n`, so that refusals of one run aren't merged into one entry.
 */
const refused = (n: number, runId: string | null = 'r-1') => ({
  ...entry('os_read_file', { path: `/etc/${n}` }),
  runId,
  approved: false,
  approvalMethod: 'blocked' as const,
  error: 'Gesperrt',
});

// Columns: `os_click` entries, refusals, and `os_click` entries left after three more refusals.
// With the declined request, each log starts at 2000. In the last row, the first refusal raises
// the minor entries to 1000, which isn't over half, so an `os_click` goes; the next two push out
// older refusals, leaving 999.
test.each([
  ['only refusals', 0, 1999, 0],
  ['only what ran', 1999, 0, 1996],
  ['half of each', 1000, 999, 999],
])(
  'refusals fill at most half of a full log and never push out a declined request: %s',
  async (_what, ran, others, left) => {
    const declined = { ...entry('os_delete_file'), approved: false, approvalMethod: 'denied' };
    const many = [
      declined,
      ...Array(ran).fill(entry('os_click')),
      ...Array.from({ length: others }, (_, n) => refused(n)),
    ];
    await startWith(JSON.stringify(many.map((one, n) => ({ ...one, id: `${n}`, timestamp: '' }))));
    for (let n = 0; n < 3; n++) await log.addAuditEntry(refused(5000 + n));
    const all = await log.getRecentEntries(5000);
    expect([all.length, all.at(-1)?.tool]).toEqual([2000, 'os_delete_file']);
    expect(all.filter(({ tool }) => tool === 'os_click')).toHaveLength(left);
  },
);

test('a refusal repeated within one run is stored once, with a count', async () => {
  // A repeat moves the entry to the end, so `r-1` is newer than `r-2`. Refusals without a run are
  // never merged.
  for (const run of ['r-1', 'r-2', 'r-1', 'r-1', null, null]) await log.addAuditEntry(refused(1, run));
  const all = await log.getRecentEntries();
  expect(all.map(({ runId, times }) => [runId, times])).toEqual([
    [null, undefined],
    [null, undefined],
    ['r-1', 3],
    ['r-2', undefined],
  ]);
});

// With many arguments, each counts 302 characters, so nine fit into 3000 and the rest becomes a
// count of 9991.
test.each([
  ['a long name', { ['n'.repeat(1_000_000)]: 1 }],
  [
    'many arguments',
    Object.fromEntries(Array.from({ length: 10_000 }, (_, n) => [`a${n}`, 'x'.repeat(300)])),
  ],
  ['lists in lists', { a: JSON.parse('['.repeat(15) + ']'.repeat(15)), b: Array(3000).fill([[]]) }],
])('an entry stays small with %s', async (_what, args) => {
  const error = 'e'.repeat(1_000_000);
  const added = await log.addAuditEntry({ ...entry('t'.repeat(1_000_000), args), error });
  expect(JSON.stringify(added).length).toBeLessThan(8000);
  await vi.waitFor(() => expect(inFile()).toHaveLength(1));
});
