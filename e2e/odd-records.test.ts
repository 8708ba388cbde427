/*
 * Mixes invalid records into the service's responses and events and checks that valid ones still
 * appear. One test runs for each value in `INVALID`: it reloads the page with altered responses,
 * pushes broken events, and then expects a normal message to arrive and be found in the search.
 * The runs share one app and one page. `failures` gathers console errors over all of them, so an
 * error in one run also fails the runs after it.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { RunningApp } from './app';
import { startSignedIn } from './person';

/** Invalid values for a field. `undefined` removes the field. */
const INVALID: unknown[] = [undefined, null, 42, 'odd', [null, 'x', {}], {}];

type Fields = Record<string, unknown>;
const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Returns one copy of the record for each field, in which only this field is invalid. Each copy has its own id. */
function invalidCopies(record: Fields, odd: unknown, idField: string): Fields[] {
  return Object.keys(record)
    .filter((field) => field !== idField)
    .map((field) => ({ ...record, [idField]: `odd-${field}`, [field]: odd }));
}

/**
 * Lists whose records are identified by something other than `id`, by the list's key in the
 * response.
 */
const ID_FIELDS: Record<string, string> = { humans: 'user_id', runs: 'run_id', errors: 'run_id' };

/** Adds invalid entries to the start of each list in a response: non-records, and invalid copies of a record. */
function withInvalidRecords(answer: unknown, odd: unknown, name = ''): unknown {
  if (Array.isArray(answer)) {
    const first = answer.find(isFields);
    // A list without any record is returned unchanged, as there is nothing to copy. In JSON, an
    // `undefined` entry of a list arrives as null.
    return first ? [odd, null, ...invalidCopies(first, odd, ID_FIELDS[name] ?? 'id'), ...answer] : answer;
  }
  if (!isFields(answer)) return answer;
  return Object.fromEntries(
    Object.entries(answer).map(([key, value]) => [
      key,
      Array.isArray(value) ? withInvalidRecords(value, odd, key) : value,
    ]),
  );
}

let app: RunningApp;
let page: Page;
const failures: string[] = [];

beforeAll(async () => {
  ({ app, page } = await startSignedIn());
  page.on('console', (line) => {
    // The page may look for one of the invalid messages, which the service doesn't know.
    const isExpected = line.location().url.includes('around=odd');
    if (line.type() === 'error' && !isExpected) failures.push(line.text());
  });
  await page.locator('.msg').first().waitFor();
});
// Some responses may still be pending.
afterEach(() => page.unrouteAll({ behavior: 'ignoreErrors' }));
afterAll(() => app.close());

// Each value is wrapped in an array because `test.each` spreads arrays into arguments. Otherwise
// `[null, 'x', {}]` would arrive as three arguments.
test.each(INVALID.map((odd) => [odd]))(
  'invalid records in responses and events don’t affect the valid ones: %j',
  async (odd) => {
    await page.route(
      (url) => /\/(bolm|orgs)\b/.test(url.pathname),
      async (route) => {
        // Only reading is altered. Other requests pass through, so the service's own state stays
        // valid.
        if (route.request().method() !== 'GET') return route.fallback();
        const response = await route.fetch();
        const answer = await response.json().catch(() => null);
        await route.fulfill({ response, json: withInvalidRecords(answer, odd) });
      },
    );
    // The responses are altered only from here on, so the page has to load its data again.
    await page.reload();
    const sidebar = page.locator('.sidebar');
    await sidebar.getByText('werkstatt', { exact: true }).waitFor();
    await sidebar.getByText('Nora', { exact: true }).first().waitFor();
    await page.locator('.msg').first().waitFor();

    const channel = [...app.service.state.channels.values()].find(({ name }) => name === 'allgemein')!;
    const author = { type: 'user' as const, id: 'someone', name: 'Someone' };
    // A real message serves as the pattern, so each copy differs from a valid event in its id and
    // one field only.
    const said = app.service.say({ channel, author, content: 'Before' }) as unknown as Fields;
    for (const copy of invalidCopies(said, odd, 'id')) app.service.push('message.created', copy);
    for (const type of [
      'channel.updated',
      'agent.created',
      'agent.status',
      'agent.run',
      'agent.step',
      'human.updated',
    ]) {
      app.service.push(type, odd);
      // One record carries the id fields of all these events, so it can be sent with each type.
      // Six types, each with the bare value and seven altered records, make 48 events.
      const fields = { id: 'odd', agent_id: 'odd', run_id: 'odd', user_id: 'odd', seq: 1 };
      for (const field of ['name', 'status', 'state', 'posted', 'members', 'seq', 'kind']) {
        app.service.push(type, { ...fields, [field]: odd });
      }
    }
    // This message comes after all the broken events, so its arrival shows that the page still
    // handles new ones. The value in its text tells the runs apart.
    app.service.say({ channel, author, content: `After ${JSON.stringify(odd)}` });
    await page.getByText(`After ${JSON.stringify(odd)}`, { exact: true }).waitFor();
    await page.keyboard.press('Control+k');
    await page.getByRole('combobox').fill('After');
    await page.getByRole('option').first().waitFor();
    await page.keyboard.press('Escape');
    expect(failures).toEqual([]);
  },
);
