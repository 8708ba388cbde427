import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { useSaveAll, useSaveBarSection } from '@/ui/save/save-bar-section';
import { useWhileMounted } from '@/ui/use-while-mounted';
import { MemoryFields } from '../memory-fields';
import { useMemoryForm } from '../use-memory-form';

interface MemoryFormProps {
  entry?: MemoryEntry;
  onCancel: () => void;
  onSaved: () => void;
}

/** The form for a new or an existing entry. The save bar saves it. */
export function MemoryForm({ entry, onCancel, ...props }: MemoryFormProps) {
  // The person may have left this form while it was being saved. Another one that is open by then must stay open.
  const onSaved = useWhileMounted(props.onSaved);
  const { values, count, complete, nameError, set, discard, save } = useMemoryForm(entry);
  const [busy, setBusy] = useState(false);
  useSaveBarSection({
    id: 'memoryForm',
    label: translate('settings.memory'),
    count,
    valid: complete && !nameError,
    value: nameError && values.name,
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
        // Ignore edits while saving: the form closes afterwards, and they would be lost.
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
