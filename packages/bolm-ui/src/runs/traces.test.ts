/*
 * Checks how received steps and service records become traces, and how traces become German
 * sentences. Most tests feed small step lists through `buildTraces` and compare only the fields
 * that matter to them; the search for a parent run and the capital letters are tested directly.
 * The step helper uses the sequence number as the second too, so expected times can be read off
 * the step numbers.
 */
import { expect, test } from 'vitest';
import { registerNames } from '../names';
import { buildTraces, finishTrace, parentFinder } from './build-traces';
import { currentStep, runSentence, sentenceCase } from './sentences';
import type { RunRecord, TraceStep } from './trace';

/**
 * Built in UTC, so the expected times don't depend on the time zone of the machine.
 */
const at = (second: number) => new Date(Date.UTC(2026, 2, 1, 10, 0, second)).toISOString();
const ms = (second: number) => Date.parse(at(second));
/**
 * `more` is spread last and can replace any default. `step(5, …)` happens at second 5, which is
 * why an item that it ends has `endedAt: ms(5)`.
 */
const step = (seq: number, kind: string, more = {}, run_id = 'r1'): TraceStep => ({
  run_id,
  seq,
  at: at(seq),
  agent_id: 'a1',
  channel_id: 'c1',
  thread_root_id: null,
  kind,
  ...more,
});
/**
 * The cast hides that most fields are missing, among them `started_at`. A test that relies on
 * another field has to pass it.
 */
const record = (more: Partial<RunRecord>) =>
  ({ run_id: 'r1', agent_id: 'a1', status: 'running', ...more }) as RunRecord;

/**
 * The thought ends at second 2, when the call begins. The call has no result, so a run built from
 * these steps alone is still working.
 */
const steps = [
  step(1, 'thought', { text: 'Erst nachsehen.' }),
  step(2, 'tool_call', { call_id: 'x', tool: 'search_messages', title: 'Verlauf durchsuchen' }),
];

test('a tool call and its result become one item, and a thought ends when the next step begins', () => {
  const done = [...steps, step(5, 'tool_result', { call_id: 'x', ok: false, text: 'Zeit um' })];
  expect(buildTraces(done).get('r1')?.items).toMatchObject([
    { type: 'thought', startedAt: ms(1), endedAt: ms(2) },
    { type: 'tool', startedAt: ms(2), endedAt: ms(5), ok: false, result: 'Zeit um' },
  ]);
});

test('a result without a call id ends the oldest open call of the same tool', () => {
  const tools = [
    step(1, 'tool_start', { tool: 'search', title: 'Verlauf durchsuchen' }),
    step(2, 'tool_start', { tool: 'shell' }),
    step(3, 'tool_start', { tool: 'search', title: 'Postfach durchsuchen' }),
    step(4, 'tool_end', { tool: 'search', text: '4 Treffer' }),
    step(5, 'tool_error', { tool: 'shell' }),
    step(6, 'tool_result', { tool: 'search' }),
    step(7, 'tool_start', { text: 'Antwort prüfen' }),
    step(8, 'tool_result'),
  ];
  // Step 4 ends the search from step 1, not the later one from step 3, which waits for step 6.
  // Step 8 names no tool and ends the only call still open. Without a title, the tool's name or
  // the step's text takes its place. An error step gives `ok: false`; a plain result counts as
  // success.
  expect(buildTraces(tools).get('r1')?.items).toMatchObject([
    { title: 'Verlauf durchsuchen', startedAt: ms(1), endedAt: ms(4), result: '4 Treffer' },
    { title: 'shell', startedAt: ms(2), endedAt: ms(5), ok: false },
    { title: 'Postfach durchsuchen', startedAt: ms(3), endedAt: ms(6), ok: true },
    { title: 'Antwort prüfen', startedAt: ms(7), endedAt: ms(8) },
  ]);
});

test('an answer that arrives in pieces is shown as one thought', () => {
  // The pieces get the numbers 3 and 4, after the two shared steps, whose items `slice(2)` skips.
  // The pieces are joined as they are, so the space after the first word has to survive.
  const written = ['Gleich ', 'fertig.'].map((text, i) => step(i + 3, 'text', { text }));
  const answer = { type: 'thought', text: 'Gleich fertig.' };
  expect(
    buildTraces([...steps, ...written])
      .get('r1')
      ?.items.slice(2),
  ).toMatchObject([answer]);
});

test.each([
  ['no record', [], [], { phase: 'working', ok: true }, 'sucht · Verlauf durchsuchen'],
  ['closed by age', [], ['r1'], { phase: 'ended', endedAt: ms(2) }, 'ist fertig'],
  [
    'failed',
    [record({ status: 'failed', error: 'timeout', finished_at: at(9) })],
    [],
    { ok: false, endedAt: ms(9) },
    'ist auf einen Fehler gestoßen',
  ],
  [
    'stopped',
    [record({ status: 'stopped', finished_at: at(9) })],
    [],
    { ok: true, stopped: true },
    'wurde angehalten',
  ],
])('the trace and the sentence show the state of a run: %s', (_name, runs, completed, trace, sentence) => {
  // `completed` closes a run that has no record: it then ends at its last step, second 2. With a
  // record, its finish at second 9 counts instead. A stopped run stays `ok`, unlike a failed one.
  const built = buildTraces(steps, { runs, completed }).get('r1');
  expect(built).toMatchObject(trace);
  expect(built && runSentence(built, { language: 'de' })).toBe(sentence);
});

test('the verb for a tool depends on its own name, not on its module’s', () => {
  // The first two share a module but get different verbs. The module may be split off by a dot or
  // by double underscores.
  const tools = ['postgres.list_rows', 'mcp__postgres__create_row', 'mail.send'];
  const sentences = tools.map((tool) => {
    const trace = buildTraces([step(1, 'tool_call', { call_id: 'x', tool })]).get('r1');
    return trace && runSentence(trace, { language: 'de', form: 'verb' });
  });
  expect(sentences).toEqual(['liest', 'schreibt', 'verschickt']);
});

test('an open run has no end, and its running tool is the current step', () => {
  // A run that has posted a message may still be working.
  const open = buildTraces(steps, { runs: [record({})], answered: new Set(['r1']) }).get('r1');
  expect(open?.phase).toBe('working');
  // The key itself has to be absent; a key holding `undefined` would fail here.
  expect(open && 'endedAt' in open).toBe(false);
  expect(open && currentStep(open)).toEqual({ text: 'Verlauf durchsuchen', module: null });
});

test('the parent of a run is the nearest earlier run in its chain', () => {
  // The entries are out of order, so the hop has to decide, not the position. Hops may have gaps:
  // hop 3 finds hop 1, because the run with hop 2 belongs to another chain. Hop 0 has nothing
  // before it, and `?` isn't in the map.
  const chains = new Map([
    ['r3', { chainId: 'k', hop: 3 }],
    ['r1', { chainId: 'k', hop: 0 }],
    ['r2', { chainId: 'k', hop: 1 }],
    ['x', { chainId: 'other', hop: 2 }],
  ]);
  expect(['r1', 'r2', 'r3', 'x', '?'].map(parentFinder(chains))).toEqual([
    undefined,
    'r1',
    'r2',
    undefined,
    undefined,
  ]);
});

test('a last thought that repeats the answer is left out', () => {
  // The thought ends with a space that the answer lacks, so the comparison has to ignore it.
  const trace = buildTraces([step(1, 'thought', { text: 'Ja. ' })], { completed: ['r1'] }).get('r1');
  expect(trace && finishTrace(trace, 'Ja.').items).toEqual([]);
});

test('a sentence begins with a capital letter, unless it begins with a name in lower case', () => {
  // Missing names are accepted. The hyphen ends the name in the first text, while the letter after
  // it in the second makes another word, which gets its capital.
  registerNames(['n8n', undefined, 'Kalender']);
  const texts = ['n8n-Ablauf prüfen', 'n8nx prüfen', 'arbeitet'];
  expect(texts.map((text) => sentenceCase(text, 'de'))).toEqual([
    'n8n-Ablauf prüfen',
    'N8nx prüfen',
    'Arbeitet',
  ]);
});
