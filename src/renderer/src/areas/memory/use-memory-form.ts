import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { conflictError } from '@/ui/save/conflict-error';
import { usePatchForm } from '@/ui/save/patch-form';
import {
  type MemoryFormValues,
  memoryFormComplete,
  memoryFormOf,
  newestMemoryForm,
  saveMemory,
} from './memory-form';

const FIELD_NAMES = {
  name: 'memory.fieldName',
  type: 'memory.fieldType',
  description: 'memory.fieldDescription',
  content: 'memory.fieldContent',
  confidence: 'memory.fieldConfidence',
} as const;

/** Holds the values of a new entry, or the edits of an existing one. */
export function useMemoryForm(entry?: MemoryEntry) {
  /** The version that the person was shown. Agents and other people may change the entry in the meantime. */
  const [shown, setShown] = useState(() => memoryFormOf(entry));
  const form = usePatchForm<MemoryFormValues>(shown);
  const values = form.value!;
  const [nameError, setNameError] = useState<string>();

  /**
   * Applies the edits to the newest version, as the service only takes whole entries. Throws if others have changed the
   * edited fields in the meantime.
   */
  const rebaseOnNewest = async (id: string): Promise<MemoryFormValues> => {
    const newest = await newestMemoryForm(id);
    const fields = form.conflictsWith(newest);
    setShown(newest);
    if (fields.length > 0) throw conflictError(fields.map((field) => translate(FIELD_NAMES[field])));
    return { ...newest, ...form.patch };
  };

  return {
    values,
    count: form.count,
    complete: memoryFormComplete(values),
    nameError,
    set: (patch: Partial<MemoryFormValues>) => {
      if (patch.name !== undefined) setNameError(undefined);
      for (const key of Object.keys(patch) as (keyof MemoryFormValues)[]) form.set(key, patch[key]!);
    },
    discard: () => {
      form.reset();
      setNameError(undefined);
    },
    /** Rejects with an error whose message can be shown to the person. */
    save: async () => {
      setNameError(undefined);
      await saveMemory(entry, entry ? await rebaseOnNewest(entry.id) : values, setNameError);
    },
  };
}
