/*
 * Turns a list of field descriptions into controls, and keeps no state itself: values come from
 * the caller, and each change goes back through `set` with the field's key. The order of the
 * checks decides the control: switch, then key file, then text area, and a single-line field for
 * everything else.
 */
import { Field } from 'bolm-ui/field';
import { TextArea, TextField } from 'bolm-ui/text-field';
import type { ModuleField } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { SwitchRow } from '@/ui/pane-rows';
import type { FieldValues } from './connection';
import { ModuleKeyFileField } from './key-file-field';

interface ModuleConfigFormProps {
  fields: readonly ModuleField[];
  values: FieldValues;
  set: (key: string, value: boolean | string) => void;
}

/**
 * Screen readers skip the asterisk and get the translated word instead.
 */
function FieldLabel({ field }: { field: ModuleField }) {
  if (!field.required) return field.label;
  return (
    <>
      {field.label}
      <span className="mod-required">
        <span aria-hidden> *</span>
        <span className="bw-sr">{translate('modmgr.required')}</span>
      </span>
    </>
  );
}

/** The form for a module's credentials. */
export const ModuleConfigForm = ({ fields, values, set }: ModuleConfigFormProps) => (
  <div className="mod-form">
    {fields.map((field) => {
      const { key, label, description, type, secret, has_value, placeholder, file_accept } = field;
      const value = String(values[key] ?? '');
      // The switch needs the raw value. In `value`, false has become the text `false`, which would
      // count as on.
      if (type === 'switch') {
        return (
          <SwitchRow
            key={key}
            title={label}
            sub={description}
            on={Boolean(values[key])}
            onChange={(on) => set(key, on)}
          />
        );
      }
      // This comes before the check for a text area, so `file_accept` wins whatever the type is.
      // Even an empty `file_accept` counts, as only undefined is excluded.
      if (file_accept !== undefined) {
        // Filtering avoids a leading space if there is no description.
        const hint = [description, translate('modmgr.fileHint')].filter(Boolean).join(' ');
        return (
          <Field key={key} label={<FieldLabel field={field} />} hint={hint}>
            {({ id }) => (
              <ModuleKeyFileField id={id} field={field} value={value} onChange={(text) => set(key, text)} />
            )}
          </Field>
        );
      }
      // A stored secret is known only by `has_value`, and its field starts empty. The placeholder
      // tells the person that leaving it empty keeps the secret.
      const input = {
        label: <FieldLabel field={field} />,
        hint: description,
        mono: true,
        autoComplete: 'off',
        spellCheck: false,
        placeholder: secret && has_value ? translate('modmgr.secretKept') : placeholder,
        value,
      };
      // A text area has no password type, so secrets get a class for masking instead.
      if (type === 'textarea') {
        return (
          <TextArea
            key={key}
            {...input}
            rows={4}
            className={secret ? 'mod-masked' : undefined}
            onChange={(event) => set(key, event.target.value)}
          />
        );
      }
      return (
        <TextField
          key={key}
          {...input}
          type={secret ? 'password' : 'text'}
          onChange={(event) => set(key, event.target.value)}
        />
      );
    })}
  </div>
);
