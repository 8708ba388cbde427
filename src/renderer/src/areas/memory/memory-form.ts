/*
 * Turns a memory into form values and saves them, with errors worded for the person. A failed
 * creation isn't taken at face value: the list of memories is checked for an entry with the same
 * values, since the request may have worked and just its response been lost. A taken name is
 * reported through a callback as well as by the rejection.
 */
import { toApiError } from '@/lib/api/api-error';
import type { MemoryBody } from '@/lib/api/memory';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { MEMORY_CONFIDENCES, MEMORY_TYPES } from '@/rules/memories';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

export type MemoryFormValues = MemoryBody;

export const MAX_NAME_LENGTH = 80;
const NAME_TAKEN = 409;

/**
 * A missing or unknown value becomes the first of the list, so the form starts with one of its own
 * options.
 */
const known = (value: string | undefined, values: readonly string[]): string =>
  value !== undefined && values.includes(value) ? value : values[0]!;

export const memoryFormOf = (entry?: MemoryEntry): MemoryFormValues => ({
  name: entry?.name ?? '',
  type: known(entry?.type, MEMORY_TYPES),
  description: entry?.description ?? '',
  content: entry?.content ?? '',
  confidence: known(entry?.confidence, MEMORY_CONFIDENCES),
});

/**
 * Text of spaces alone counts as empty. Type and confidence need no check, as memoryFormOf fills
 * them in.
 */
export const memoryFormComplete = ({ name, description, content }: MemoryFormValues): boolean =>
  [name, description, content].every((text) => text.trim() !== '');

const saveFailure = (failure: unknown) =>
  new Error(`${translate('memory.saveFailed')}: ${errorText(failure)}`);

export const newestMemoryForm = async (id: string): Promise<MemoryFormValues> => {
  try {
    return memoryFormOf((await getApi()!.getMemory(id)).memory);
  } catch (failure) {
    throw saveFailure(failure);
  }
};

/**
 * Whether the service has the new entry although creating it failed: the response to this or an earlier try was lost.
 */
async function wasCreated(values: MemoryFormValues, failure: unknown): Promise<boolean> {
  const { refused, status } = toApiError(failure);
  // A refused request stored nothing. A taken name is the exception, because the entry that has it
  // may stem from an earlier try of this form.
  if (refused && status !== NAME_TAKEN) return false;
  const entries = await getApi()!
    .listMemories()
    .catch(() => []);
  // Every field must match, trimmed: " prices " matches a stored "prices", but an entry with that
  // name and other content belongs to someone else. If the list couldn't be loaded, it is empty
  // here, and the original failure is reported.
  const fields = Object.keys(values) as (keyof MemoryFormValues)[];
  return entries.some((entry) => fields.every((key) => entry[key] === values[key].trim()));
}

/** Rejects with an error whose message can be shown to the person. */
export async function saveMemory(
  entry: MemoryEntry | undefined,
  values: MemoryFormValues,
  setNameError: (text: string) => void,
): Promise<void> {
  try {
    await (entry ? getApi()!.updateMemory(entry.id, values) : getApi()!.createMemory(values));
  } catch (failure) {
    // Only creating is checked this way; a failed update is always reported.
    if (!entry && (await wasCreated(values, failure))) return;
    if (toApiError(failure).status === NAME_TAKEN) {
      const taken = translate('memory.nameExists', { name: values.name.trim() });
      setNameError(taken);
      throw new Error(taken);
    }
    throw saveFailure(failure);
  }
}
