/*
 * Asks for a name and an optional logo and creates an organisation from them. The button and the
 * Enter key share one path: it checks the name, lets leaveColumnForm deal with edits in the side
 * column, and then runs the request through useAttempt, which supplies the busy state and the
 * error shown below the field.
 */
import { Button } from 'bolm-ui/button';
import { Field } from 'bolm-ui/field';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { leaveColumnForm } from '@/store/place/column-form';
import { createOrganization } from '@/store/session/orgs';
import { ErrorHint } from '@/ui/error-banner';
import { errorText } from '@/ui/errors';
import { LogoPicker } from '@/ui/logo-picker';
import { SettingsDialog } from '@/ui/settings-controls';
import { useAttempt } from '@/ui/use-attempt';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import './create-org-dialog.css';

/**
 * Enforced by the input itself, so it counts the text before trimming.
 */
const NAME_MAX = 80;
/**
 * Compared with the trimmed name: "a " has two characters but is still too short.
 */
const NAME_MIN = 2;

export function CreateOrgDialog({ onClose }: { onClose: () => void }) {
  const [name, setName] = useState('');
  const [logo, setLogo] = useState<string | null>(null);
  const title = translate('s1.create.title');
  const { busy, error, setError, attempt } = useAttempt(errorText, title);
  const trimmed = name.trim();
  const { leave, question } = useDiscardQuestion(trimmed !== '' || logo !== null, busy);
  const valid = trimmed.length >= NAME_MIN;

  // If createOrganization throws, the lines after it don't run, so the dialog stays open with the
  // name and logo as entered.
  const make = async () => {
    await createOrganization(trimmed, logo);
    showToast({ tone: 'ok', title: translate('orgNew.done', { name: trimmed }) });
    onClose();
  };
  // The window switches to the new organisation, which would discard edits in the side column.
  const create = () => {
    if (valid && !busy) leaveColumnForm(() => attempt(make));
  };

  return (
    <SettingsDialog
      title={title}
      asks
      onClose={() => busy || leave(onClose)}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={!valid} loading={busy} onClick={create}>
            {translate(busy ? 'orgNew.creating' : 'orgNew.create')}
          </Button>
        </>
      }
    >
      <Field label={translate('orgNew.name')} hint={translate('orgNew.hint')}>
        {(control) => (
          <div className="org-new-row">
            <span className="bw-input-wrap">
              <input
                {...control}
                className="bw-input"
                data-autofocus
                value={name}
                maxLength={NAME_MAX}
                placeholder={translate('orgNew.namePlaceholder')}
                onChange={(event) => {
                  // The input isn't disabled during the request. Dropping the change keeps the
                  // field on the name that was sent.
                  if (busy) return;
                  setName(event.target.value);
                  setError('');
                }}
                onKeyDown={(event) => {
                  if (event.key !== 'Enter') return;
                  // Otherwise the same key press would also answer the question about unsaved edits.
                  event.preventDefault();
                  // Enter bypasses the button's disabled state, so it relies on the checks for a
                  // valid name and a running request in this function.
                  create();
                }}
              />
            </span>
            <LogoPicker compact size={36} name={name} value={logo} onChange={setLogo} disabled={busy} />
          </div>
        )}
      </Field>
      <ErrorHint>{error}</ErrorHint>
      {question}
    </SettingsDialog>
  );
}
