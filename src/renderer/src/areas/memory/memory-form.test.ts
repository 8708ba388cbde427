/*
 * Checks how saveMemory judges a failed creation. The service always throws here, and only the
 * status and the list it returns afterwards decide whether the save counts as done.
 */
import { expect, test } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { setApi } from '@/store/state';
import { memoryFormOf, saveMemory } from './memory-form';
import './texts';

/**
 * The spaces around the name are deliberate: the stored entry has it trimmed, and the two must
 * still match.
 */
const values = { ...memoryFormOf(), name: ' prices ', description: 'For dealers', content: 'See the list' };
const stored = { ...values, name: 'prices' };

test.each([
  ['the response got lost', 0, [stored], undefined],
  ['the response to an earlier attempt got lost', 409, [stored], undefined],
  ['another entry has the name', 409, [{ ...stored, content: 'Other' }], '„prices“ gibt es schon.'],
])('a new entry counts as saved only if the service has it: %s', async (_, status, entries, failure) => {
  const createMemory = async () => {
    throw new ApiError(status, 'failed');
  };
  setApi({ createMemory, listMemories: async () => entries } as never);
  let nameError: string | undefined;
  const saving = saveMemory(undefined, values, (text) => {
    nameError = text;
  });
  // Success resolves to undefined. A failure gives its message, which must equal the text set as
  // the name error.
  expect(await saving.catch((error: Error) => error.message)).toBe(failure);
  expect(nameError).toBe(failure);
});
