import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { useSaveAll, useSaveBarSection } from '@/ui/save/save-bar-section';
import { useOwnClose } from '@/ui/use-own-close';
import { MemoryFields } from '../memory-fields';
import { useMemoryForm } from '../use-memory-form';

interface MemoryFormProps {
  entry?: MemoryEntry;
  onCancel: () => void;
  onSaved: () => void;
}

/** A new entry, or the edits of one; the save bar saves it. */
export function MemoryForm({ entry, onCancel, ...props }: MemoryFormProps) {
  // Whoever left meanwhile may be writing the next one.
  const onSaved = useOwnClose(props.onSaved);
  const { values, count, complete, nameError, set, discard, save } = useMemoryForm(entry);
  const [busy, setBusy] = useState(false);
  useSaveBarSection({
    id: 'memoryForm',
    label: translate('settings.memory'),
    count,
    valid: complete && !nameError,
    save: async () => {
      setBusy(true);
      try {
        await save();
      } finally {
        setBusy(false);
      }
      onSaved();
    },
    discard,
  });
  const saveAll = useSaveAll();
  return (
    <>
      <MemoryFields
        values={values}
        // Once it is saved the page goes back: what was written on would go with it.
        set={(patch) => busy || set(patch)}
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
