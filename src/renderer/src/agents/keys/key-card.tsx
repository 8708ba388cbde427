/*
 * Shows an agent's public key with its date and shortened fingerprint, and offers to copy, show or
 * replace it. Copying and showing are handled here with local state, while replacing is left to
 * the caller through `onRotate`, which has to ask first because the menu item calls it directly.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useCopied } from 'bolm-ui/tools/use-copied';
import { useState } from 'react';
import type { SshKey } from '@/lib/api/ssh-keys';
import { translate } from '@/lib/texts/translate';
import { formatShortYearDate } from '@/ui/dates';
import { useToast } from '@/ui/toast-provider';
import { shortFingerprint } from './words';

/**
 * How long the button keeps its check mark and changed label after copying, in milliseconds.
 */
const COPIED_MS = 1800;

export function KeyCard({ sshKey, onRotate }: { sshKey: SshKey; onRotate: () => void }) {
  const toast = useToast();
  // The full key starts hidden. It appears through the menu, or by itself when copying fails.
  const [shown, setShown] = useState(false);
  // The callback runs when copying fails. It reveals the key, so that the person can still select
  // and copy it by hand.
  const [copied, copy] = useCopied(() => {
    setShown(true);
    toast.show(translate('ssh.copyFailed'), undefined, 'err');
  }, COPIED_MS);
  // `rotated_at` is empty for a key that was not replaced, and then the suffix after the date is
  // left out.
  const { public_key, fingerprint, created_at, rotated_at } = sshKey;
  return (
    <div className="key-card">
      <div className="key-head">
        <Icon name="key" />
        <span>
          <b>{translate('ac.keys.made', { when: formatShortYearDate(created_at) })}</b>
          {rotated_at && translate('ssh.rotatedSuffix')}
          <code title={fingerprint}>{shortFingerprint(fingerprint)}</code>
        </span>
      </div>
      {shown && <code className="key-text">{public_key}</code>}
      <div className="key-actions">
        <Button icon={copied ? 'check' : 'copy'} size="sm" onClick={() => copy(public_key)}>
          <span aria-live="polite">{translate(copied ? 'ssh.copied' : 'ac.keys.copy')}</span>
        </Button>
        <Menu align="end" trigger={<IconButton icon="more" size="sm" label={translate('ac.keys.more')} />}>
          <MenuItem icon={shown ? 'eyeOff' : 'eye'} onSelect={() => setShown(!shown)}>
            {translate(shown ? 'ssh.hideKey' : 'ssh.showKey')}
          </MenuItem>
          <MenuSeparator />
          <MenuItem icon="refresh" tone="danger" onSelect={onRotate}>
            {translate('ac.keys.rotate')}
          </MenuItem>
        </Menu>
      </div>
    </div>
  );
}
