/*
 * Renders one registration of an SSH key as a row with an icon, a label and a menu. The label and
 * the web address are derived from the registration on each render, and the row keeps no state.
 * Opening the page is handled here, while removal is left to the parent's callback.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { SshRegistration } from '@/lib/api/ssh-keys';
import { translate } from '@/lib/texts/translate';
import { httpUrlOrNull, openUrlExternally } from '@/rich-text/links';
import { ModuleIcon } from '@/ui/module-icon';
import { PaneItemRow } from '@/ui/pane-rows';
import { SSH_PROVIDER_NAMES, sshRegistrationLabel } from './words';

interface RegistrationRowProps {
  registration: SshRegistration;
  onRemove: () => void;
}

export function RegistrationRow({ registration, onRemove }: RegistrationRowProps) {
  const { provider: id, kind, read_only } = registration;
  // The first letter of this name, "G" for both providers, is also handed to the icon as its
  // fallback.
  const provider = SSH_PROVIDER_NAMES[id];
  const what = sshRegistrationLabel(registration);
  // If this is null, the menu leaves out both the item that opens the page and its separator, so
  // that removal is the only item.
  const url = httpUrlOrNull(registration.url);
  return (
    <PaneItemRow
      line
      lead={<ModuleIcon name={id} size={18} fallback={<b className="key-letter">{provider[0]}</b>} />}
      title={what}
      tip={what}
      sub={kind === 'deploy_key' ? translate(read_only ? 'ssh.readOnly' : 'ssh.readWrite') : provider}
      end={
        <Menu
          align="end"
          trigger={<IconButton icon="more" size="sm" label={translate('ac.keys.regMore', { what })} />}
        >
          {url && (
            <>
              <MenuItem icon="link" onSelect={() => openUrlExternally(url)}>
                {translate('ssh.regOpen', { provider })}
              </MenuItem>
              <MenuSeparator />
            </>
          )}
          <MenuItem icon="trash" tone="danger" onSelect={onRemove}>
            {translate('ssh.regRemove')}
          </MenuItem>
        </Menu>
      }
    />
  );
}
