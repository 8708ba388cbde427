/*
 * Provides the dialogs in which a person names a passkey, either a new one or one that exists.
 * Adding runs through useAddPasskey, whose state decides whether the form or the waiting view
 * appears, because the passkey itself is made in the browser. Renaming is a single request to the
 * service. Both dialogs trim the name before they send it and send nothing while it is blank.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { Spinner } from 'bolm-ui/spinner';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ErrorHint } from '@/ui/error-banner';
import { SettingsDialog } from '@/ui/settings-controls';
import { useAttempt } from '@/ui/use-attempt';
import { type PasskeyRecord, renamePasskey } from '../auth-service';
import { authAccess } from './access';
import { defaultPasskeyName, unlockMethodLabel } from './device-words';
import { useAddPasskey } from './use-add-passkey';

const NAME_MAX = 60;

interface NameFieldProps {
  value: string;
  onChange: (name: string) => void;
  onEnter: () => void;
  hint?: string;
}

/**
 * Hands the text to onChange in place of the event, so a state setter can be passed directly. The
 * other props, value and hint, go to the TextField unchanged.
 */
const NameField = ({ onChange, onEnter, ...field }: NameFieldProps) => (
  <TextField
    {...field}
    label={translate('security.passkeyName')}
    maxLength={NAME_MAX}
    autoComplete="off"
    onChange={(event) => onChange(event.target.value)}
    onKeyDown={(event) => {
      if (event.key === 'Enter') onEnter();
    }}
  />
);

/**
 * Success doesn't close this dialog by itself: the caller has to do that in onAdded.
 */
export function AddPasskeyDialog({
  onClose,
  onAdded,
  onChange,
}: {
  onClose: () => void;
  onAdded: (name: string) => void;
  onChange: () => void;
}) {
  // The function is passed uncalled, so React uses it for the initial value and later renders keep
  // what the person typed.
  const [name, setName] = useState(defaultPasskeyName);
  const { state, error, start, cancel, reopen } = useAddPasskey(onAdded, onChange);
  // 'starting' is left out on purpose: the form stays visible, with a loading button, until the
  // browser flow has begun.
  const waiting = state === 'waiting' || state === 'storing';
  const go = () => {
    // Enter gets here even while the button is disabled, so the blank check is needed again. A
    // second call during an attempt has no effect, because start returns early.
    if (name.trim()) void start(name.trim());
  };
  const close = () => {
    // Leaves the dialog altogether, whereas the button in the waiting view calls cancel alone and
    // so returns to the form with the name kept.
    cancel();
    onClose();
  };
  return (
    <SettingsDialog
      title={translate('security.passkeyAdd')}
      onClose={close}
      footer={
        waiting ? (
          <>
            <Button variant="ghost" onClick={cancel}>
              {translate('passkey.cancel')}
            </Button>
            <Button icon="external" disabled={state === 'storing'} onClick={reopen}>
              {translate('passkey.reopen')}
            </Button>
          </>
        ) : (
          <>
            <Button variant="ghost" onClick={close}>
              {translate('cancel')}
            </Button>
            <Button
              variant="primary"
              iconEnd="external"
              loading={state === 'starting'}
              disabled={!name.trim()}
              onClick={go}
            >
              {translate('s1.sec.passkeyGo')}
            </Button>
          </>
        )
      }
    >
      {waiting ? (
        <div className="passkey-wait" role="status">
          <Spinner size={16} label="" />
          <b>{translate('passkey.waiting')}</b>
          <span>{translate('passkey.waitingHint')}</span>
        </div>
      ) : (
        <>
          <Notice icon="external">{translate('s1.sec.passkeyAddNote')}</Notice>
          <p>{translate('s1.sec.passkeyAddText', { method: unlockMethodLabel() })}</p>
          <NameField
            value={name}
            onChange={setName}
            onEnter={go}
            hint={translate('s1.sec.passkeyNameHint')}
          />
          <ErrorHint>{error}</ErrorHint>
        </>
      )}
    </SettingsDialog>
  );
}

interface RenamePasskeyDialogProps {
  passkey: PasskeyRecord;
  onClose: () => void;
  onRenamed: () => void;
}

/**
 * While the request runs, neither the dialog's own close nor its cancel button works, so the
 * person sees how the rename ended.
 */
export function RenamePasskeyDialog({ passkey, onClose, onRenamed }: RenamePasskeyDialogProps) {
  const [name, setName] = useState(passkey.name);
  const { busy, error, attempt } = useAttempt(() => translate('security.err.other'));
  const rename = () => {
    const access = authAccess();
    if (!name.trim() || !access) return;
    attempt(async () => {
      // If this throws, neither callback below runs, so the dialog stays open with the typed name.
      await renamePasskey(access.apiBase, access.token, passkey.id, name.trim());
      onRenamed();
      onClose();
    });
  };
  return (
    <SettingsDialog
      title={translate('security.passkeyRenameTitle')}
      onClose={() => busy || onClose()}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={!name.trim()} loading={busy} onClick={rename}>
            {translate('security.save')}
          </Button>
        </>
      }
    >
      <NameField value={name} onChange={setName} onEnter={rename} />
      <ErrorHint>{error}</ErrorHint>
    </SettingsDialog>
  );
}
