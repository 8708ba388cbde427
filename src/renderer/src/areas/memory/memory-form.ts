import { ApiError } from '@/lib/api/api-error';
import type { MemoryBody } from '@/lib/api/memory';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { MEMORY_CONFIDENCES, MEMORY_TYPES } from '@/rules/memories';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

export type MemoryFormValues = MemoryBody;

export const MAX_NAME_LENGTH = 80;

const known = (value: string | undefined, values: readonly string[]): string =>
  value !== undefined && values.includes(value) ? value : values[0]!;

export const memoryFormOf = (entry?: MemoryEntry): MemoryFormValues => ({
  name: entry?.name ?? '',
  type: known(entry?.type, MEMORY_TYPES),
  description: entry?.description ?? '',
  content: entry?.content ?? '',
  confidence: known(entry?.confidence, MEMORY_CONFIDENCES),
});

export const memoryFormComplete = ({ name, description, content }: MemoryFormValues): boolean =>
  [name, description, content].every((text) => text.trim() !== '');

/** Fails with the words to show. */
export async function saveMemory(
  entry: MemoryEntry | undefined,
  values: MemoryFormValues,
  setNameError: (text: string) => void,
): Promise<void> {
  const api = getApi()!;
  try {
    await (entry ? api.updateMemory(entry.id, values) : api.createMemory(values));
  } catch (failure) {
    if (failure instanceof ApiError && failure.status === 409) {
      const taken = translate('memory.nameExists', { name: values.name.trim() });
      setNameError(taken);
      throw new Error(taken);
    }
    throw new Error(`${translate('memory.saveFailed')}: ${errorText(failure)}`);
  }
}
