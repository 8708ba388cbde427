/*
 * Shows the account's passkeys, each with a menu, and opens the dialogs that add, rename or remove
 * one. The list belongs to the parent and isn't edited here: after an action, onChange asks the
 * parent for a fresh one. A single state value says which dialog is open, so two can't be open at
 * once. A failed removal is reported below the list, because its dialog has closed by then.
 */
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatLongDate } from '@/ui/dates';
import { ErrorHint } from '@/ui/error-banner';
import {
  SettingsAddRow,
  SettingsCard,
  SettingsEmpty,
  SettingsGroupHead,
  SettingsLine,
  SettingsRowMenu,
} from '@/ui/settings-rows';
import { deletePasskey, type PasskeyRecord } from '../auth-service';
import { authAccess } from './access';
import { unlockMethodLabel } from './device-words';
import { AddPasskeyDialog, RenamePasskeyDialog } from './passkey-dialogs';

interface RemovePasskeyDialogProps {
  passkey: PasskeyRecord;
  onClose: () => void;
  onFailed: () => void;
}

function RemovePasskeyDialog({ passkey, onClose, onFailed }: RemovePasskeyDialogProps) {
  const remove = async () => {
    const access = authAccess();
    // Without access nothing is sent, and the dialog stays open.
    if (!access) return;
    try {
      await deletePasskey(access.apiBase, access.token, passkey.id);
      showToast({ tone: 'ok', title: translate('security.passkeyRemoved') });
    } catch {
      onFailed();
    }
    // Reached after success and failure alike. The caller reloads the list on close, which is
    // useful after a failure too, since the service may have deleted the passkey although its
    // answer was lost.
    onClose();
  };
  return (
    <ConfirmDialog
      mark="key"
      title={translate('security.passkeyRemoveTitle', { name: passkey.name })}
      confirm={translate('security.passkeyRemove')}
      onClose={onClose}
      onConfirm={remove}
    >
      {translate('security.passkeyRemoveText')}
    </ConfirmDialog>
  );
}

/**
 * The passkey is part of the rename and remove variants, so neither dialog can be opened without
 * one. Null means that no dialog is open.
 */
type Open = { kind: 'add' } | { kind: 'rename' | 'remove'; passkey: PasskeyRecord } | null;

interface PasskeyListProps {
  passkeys: readonly PasskeyRecord[];
  onChange: () => void;
}

export function PasskeyList({ passkeys, onChange }: PasskeyListProps) {
  const [open, setOpen] = useState<Open>(null);
  const [error, setError] = useState('');
  const close = () => setOpen(null);
  // A passkey without lastUsedAt gets a fixed text where the date would stand.
  const meta = ({ createdAt, lastUsedAt }: PasskeyRecord) =>
    translate('s1.sec.passkeyMeta', {
      created: formatLongDate(createdAt),
      used: lastUsedAt ? formatLongDate(lastUsedAt) : translate('security.passkeyNever'),
    });

  return (
    <>
      <SettingsGroupHead sub={translate('s1.sec.passkeysSub')}>
        {translate('security.passkeys')}
      </SettingsGroupHead>
      <SettingsCard>
        {passkeys.length === 0 && (
          <SettingsEmpty>{translate('s1.sec.passkeysEmpty', { method: unlockMethodLabel() })}</SettingsEmpty>
        )}
        {passkeys.map((passkey) => (
          <SettingsLine
            key={passkey.id}
            lead="key"
            title={passkey.name}
            sub={meta(passkey)}
            end={
              <SettingsRowMenu label={translate('s1.sec.passkeyMore')}>
                <MenuItem icon="edit" onSelect={() => setOpen({ kind: 'rename', passkey })}>
                  {translate('security.passkeyRename')}
                </MenuItem>
                <MenuSeparator />
                <MenuItem icon="trash" tone="danger" onSelect={() => setOpen({ kind: 'remove', passkey })}>
                  {translate('security.passkeyRemove')}
                </MenuItem>
              </SettingsRowMenu>
            }
          />
        ))}
        <SettingsAddRow
          onClick={() => {
            // Removes the message of an earlier failed removal, which would otherwise still stand
            // below the list after a passkey is added.
            setError('');
            setOpen({ kind: 'add' });
          }}
        >
          {translate('security.passkeyAdd')}
        </SettingsAddRow>
      </SettingsCard>
      <ErrorHint>{error}</ErrorHint>

      {open?.kind === 'add' && (
        <AddPasskeyDialog
          onClose={close}
          onAdded={(name) => {
            // The name is the one that the service returned with the stored passkey, not the text
            // from the field.
            showToast({ tone: 'ok', title: translate('security.passkeyAdded', { name }) });
            close();
          }}
          onChange={onChange}
        />
      )}
      {open?.kind === 'rename' && (
        <RenamePasskeyDialog passkey={open.passkey} onClose={close} onRenamed={onChange} />
      )}
      {open?.kind === 'remove' && (
        <RemovePasskeyDialog
          passkey={open.passkey}
          onFailed={() => setError(translate('security.err.other'))}
          onClose={() => {
            // The remove dialog has no callback for success, so the list is reloaded on every
            // close, even when the person backed out.
            close();
            onChange();
          }}
        />
      )}
    </>
  );
}
