import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { changedKeys } from '@/ui/save/patch-form';
import { useSaveAll, useSaveBarSection } from '@/ui/save/save-bar-section';
import { useOwnClose } from '@/ui/use-own-close';
import { MemoryFields } from '../memory-fields';
import { memoryFormComplete, memoryFormOf, saveMemory } from '../memory-form';

interface MemoryFormProps {
  entry?: MemoryEntry;
  onCancel: () => void;
  onSaved: () => void;
}

/** A new entry, or the edits of one; the save bar saves it. */
export function MemoryForm({ entry, onCancel, ...props }: MemoryFormProps) {
  // Whoever left meanwhile may be writing the next one.
  const onSaved = useOwnClose(props.onSaved);
  const [initial] = useState(() => memoryFormOf(entry));
  const [values, setValues] = useState(initial);
  const [nameError, setNameError] = useState<string>();
  const [busy, setBusy] = useState(false);
  const complete = memoryFormComplete(values);
  useSaveBarSection({
    id: 'memoryForm',
    label: translate('settings.memory'),
    count: changedKeys(initial, values).length,
    valid: complete && !nameError,
    save: async () => {
      setNameError(undefined);
      setBusy(true);
      try {
        await saveMemory(entry, initial, values, setNameError);
      } finally {
        setBusy(false);
      }
      onSaved();
    },
    discard: () => {
      setValues(initial);
      setNameError(undefined);
    },
  });
  const saveAll = useSaveAll();
  return (
    <>
      <MemoryFields
        values={values}
        set={(patch) => {
          // Once it is saved the page goes back: what was written on would go with it.
          if (busy) return;
          if (patch.name !== undefined) setNameError(undefined);
          setValues((now) => ({ ...now, ...patch }));
        }}
        nameError={nameError}
        autoFocus={!entry}
        onEnter={saveAll}
      />
      <div className="mem-foot mem-form-foot">
        {!complete && <span className="bw-hint">{translate('memory.required')}</span>}
        <Button variant="ghost" onClick={onCancel}>
          {translate('cancel')}
        </Button>
      </div>
    </>
  );
}
