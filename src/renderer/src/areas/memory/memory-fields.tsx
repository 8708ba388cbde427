/*
 * The input fields of a memory form, without state of their own. Values come in as props, and each
 * change goes back through `set` as a patch with the one field that changed, so the owner stays in
 * charge of merging, checking and saving.
 */
import { Field } from 'bolm-ui/field';
import { Segmented } from 'bolm-ui/segmented';
import { Select } from 'bolm-ui/select';
import { TextArea, TextField } from 'bolm-ui/text-field';
import type { KeyboardEvent } from 'react';
import { translate } from '@/lib/texts/translate';
import {
  MEMORY_CONFIDENCES,
  MEMORY_TYPES,
  type MemoryConfidence,
  normalizeMemoryType,
} from '@/rules/memories';
import { MAX_NAME_LENGTH, type MemoryFormValues } from './memory-form';
import { memoryConfidenceLabel, memoryTypeLabel } from './records';

interface MemoryFieldsProps {
  values: MemoryFormValues;
  /**
   * Typing in the name field calls this with { name: 'prices' }, for instance, and leaves the
   * other values to the owner.
   */
  set: (patch: Partial<MemoryFormValues>) => void;
  /**
   * Shown at the name field itself, so the owner shouldn't show it a second time elsewhere.
   */
  nameError?: string;
  autoFocus?: boolean;
  onEnter: () => void;
}

export function MemoryFields({ values, set, nameError, autoFocus, onEnter }: MemoryFieldsProps) {
  // Used by the two fields of one line, name and description. The content field doesn't get it,
  // because Enter has to start a new line there. Preventing the default keeps the browser from
  // acting on the key as well.
  const submit = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    onEnter();
  };
  // The type is normalised before its hint is looked up, while the confidence is merely cast. That
  // relies on values made by memoryFormOf, which replaces an unknown confidence with the first
  // known one. For `data-autofocus`, undefined leaves the attribute out, whereas React would write
  // false as the text "false".
  return (
    <div className="mem-fields">
      <TextField
        label={translate('memory.fieldName')}
        hint={translate('memory.fieldNameHint')}
        error={nameError}
        maxLength={MAX_NAME_LENGTH}
        data-autofocus={autoFocus || undefined}
        autoFocus={autoFocus}
        value={values.name}
        onChange={(event) => set({ name: event.target.value })}
        onKeyDown={submit}
      />
      <Select
        label={translate('memory.fieldType')}
        hint={translate(`memory.typeHint.${normalizeMemoryType(values.type)}`)}
        value={values.type}
        onChange={(type) => set({ type })}
        options={MEMORY_TYPES.map((value) => ({ value, label: memoryTypeLabel(value) }))}
      />
      <TextField
        label={translate('memory.fieldDescription')}
        hint={translate('memory.fieldDescriptionHint')}
        value={values.description}
        onChange={(event) => set({ description: event.target.value })}
        onKeyDown={submit}
      />
      <TextArea
        label={translate('memory.fieldContent')}
        rows={8}
        value={values.content}
        onChange={(event) => set({ content: event.target.value })}
      />
      <Field
        label={translate('memory.fieldConfidence')}
        hint={translate(`memory.confHint.${values.confidence as MemoryConfidence}`)}
      >
        {() => (
          <Segmented
            label={translate('memory.fieldConfidence')}
            fill
            value={values.confidence}
            onChange={(confidence) => set({ confidence })}
            options={MEMORY_CONFIDENCES.map((value) => ({ value, label: memoryConfidenceLabel(value) }))}
          />
        )}
      </Field>
    </div>
  );
}
