/*
 * Shows recovery codes and lets the person copy them or save them as a text file. Both ways put
 * one code on each line, and the file adds a heading made with the email address. The file is
 * built in memory and downloaded through a temporary link. onDone runs whether or not the codes
 * were copied or saved.
 */
import { Button } from 'bolm-ui/button';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { SettingsDialog } from '@/ui/settings-controls';
import { CopyButton } from './copy-button';
import { recoveryCodesFileText } from './recovery-codes-file';

const FILE_NAME = 'zavi-bolm-recovery-codes.txt';
/** How long the file's URL stays valid, since the download reads it only after the click. */
const RELEASE_MS = 1000;

function saveAsFile(text: string): void {
  const url = URL.createObjectURL(new Blob([text], { type: 'text/plain' }));
  const link = document.createElement('a');
  link.href = url;
  link.download = FILE_NAME;
  link.click();
  // The browser keeps the Blob's data for as long as its URL exists, so the URL has to be
  // released.
  setTimeout(() => URL.revokeObjectURL(url), RELEASE_MS);
}

/** Shows new recovery codes, which can't be shown again. Nothing but its own button closes the dialog. */
export function RecoveryCodesDialog({ codes, onDone }: { codes: readonly string[]; onDone: () => void }) {
  // A missing profile gives an empty address, so the codes can still be saved.
  const email = useStore((state) => state.profile?.user.email) ?? '';
  const save = () => saveAsFile(recoveryCodesFileText(codes, translate('security.codesFile', { email })));
  return (
    <SettingsDialog
      title={translate('security.codesTitle')}
      dismissible={false}
      onClose={onDone}
      footer={
        <Button variant="primary" onClick={onDone}>
          {translate('security.codesDone')}
        </Button>
      }
    >
      <p>{translate('security.codesLead')}</p>
      <ul className="recovery-codes">
        {codes.map((code) => (
          <li key={code}>{code}</li>
        ))}
      </ul>
      <div className="recovery-actions">
        <CopyButton text={codes.join('\n')} label={translate('security.codesCopy')} />
        <Button size="sm" variant="ghost" icon="download" onClick={save}>
          {translate('security.codesSave')}
        </Button>
      </div>
    </SettingsDialog>
  );
}
