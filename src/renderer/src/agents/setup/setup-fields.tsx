import { textOf } from 'bolm-ui/fields';
import { TextArea, TextField } from 'bolm-ui/text-field';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import type { SetupAction } from '@/lib/records/setup';
import { hasText, translate } from '@/lib/texts/translate';
import { setupActionEditable } from '@/store/sending/setup-actions';
import { focusAtEnd } from '@/ui/focus-at-end';

interface SetupFieldsProps {
  action: SetupAction;
  values: Record<string, string>;
  nameError: string;
  disabled: boolean;
  /** Whether the first field gets the focus when the fields open. */
  takesFocus: boolean;
  onChange: (field: string, value: string) => void;
  onEnter: () => void;
}

const labelOf = (field: string, isOrg: boolean) => {
  if (field === 'name' && isOrg) return translate('setupCard.field.orgName');
  const key = `setupCard.field.${field}`;
  return hasText(key) ? translate(key) : field;
};

/** The fields of an action that the person may change before they accept it. */
export function SetupFields(props: SetupFieldsProps) {
  const { action, values, nameError, disabled, takesFocus, onChange, onEnter } = props;
  const isOrg = action.type === 'create_org';
  const fields = useRef<HTMLDivElement>(null);
  // A card can arrive while the person is writing a message. Then it doesn't take the focus.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the fields open
  useEffect(() => {
    const at = document.activeElement;
    if (!takesFocus || (at instanceof HTMLTextAreaElement && at.value)) return;
    const first = fields.current?.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea');
    if (first) focusAtEnd(first);
  }, []);
  const enter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    onEnter();
  };
  return (
    <div ref={fields} className="setup-fields">
      {setupActionEditable(action).map((field) => {
        const common = {
          label: labelOf(field, isOrg),
          value: values[field] ?? textOf(action.params?.[field]),
          disabled,
        };
        if (field === 'instructions') {
          return (
            <TextArea
              key={field}
              {...common}
              rows={4}
              onChange={(event) => onChange(field, event.target.value)}
            />
          );
        }
        return (
          <TextField
            key={field}
            {...common}
            placeholder={isOrg ? translate('setupCard.field.orgNamePh') : undefined}
            error={field === 'name' && nameError}
            onChange={(event) => onChange(field, event.target.value)}
            onKeyDown={enter}
          />
        );
      })}
    </div>
  );
}
