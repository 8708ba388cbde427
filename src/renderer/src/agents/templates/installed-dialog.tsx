/*
 * Confirms that the agent was added and lists the modules it still lacks. The list is worked out
 * anew with each render from the install result and the currently connected modules, so a row
 * disappears once its module, or an alternative, is connected. The connect button opens the
 * module's settings, and when no row is left the dialog says that everything is set.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Group } from 'bolm-ui/group';
import { Icon } from 'bolm-ui/icon';
import { ListRow } from 'bolm-ui/list-row';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ModuleIcon } from '@/ui/module-icon';
import { useCloseOnContextSwitch } from '@/ui/use-close-on-context-switch';
import type { TemplateInstallResult } from './pending-template';
import type { AgentTemplate } from './template';
import { useModuleName } from './use-module-name';

interface InstalledDialogProps {
  template: AgentTemplate;
  result: TemplateInstallResult;
  /**
   * Null while the connections are unknown; then nothing counts as connected and the whole missing
   * list is shown.
   */
  connected: ReadonlySet<string> | null;
  onClose: () => void;
}

/** Shown once the agent was added. The person can connect the modules that it still needs. */
export function InstalledDialog(props: InstalledDialogProps) {
  const { template, result, connected, onClose } = props;
  // The dialog belongs to the context in which the agent was added, so it doesn't outlast a switch
  // to another.
  useCloseOnContextSwitch(onClose);
  // The module whose settings are open, or null if none are.
  const [connecting, setConnecting] = useState<string | null>(null);
  const moduleName = useModuleName();
  // One connected alternative is enough. If 'a' is missing with alternative 'b', connecting 'b'
  // removes the row. The result itself isn't changed.
  const open = result.missing.filter(
    ({ module_name, alternatives = [] }) =>
      ![module_name, ...alternatives].some((name) => connected?.has(name)),
  );
  // The settings dialog is a sibling of this one, so closing it returns the person to the list.
  return (
    <>
      <Dialog
        title={translate('agentInstall.doneTitle', { name: result.name })}
        onClose={onClose}
        quietFocus
        footer={
          <Button variant="primary" onClick={onClose}>
            {translate('agentInstall.toChat')}
          </Button>
        }
      >
        <div className="install">
          <div className="install-head">
            <AgentAvatar {...template.look} size={56} mood="success" />
            <p>{translate('agentInstall.doneLead')}</p>
          </div>
          {open.length > 0 ? (
            <section className="install-modules">
              <p>{translate('agentInstall.connectLead', { name: result.name })}</p>
              <Group look="card">
                {open.map(({ module_name: name, alternatives = [] }) => (
                  <ListRow
                    key={name}
                    variant="item"
                    look="card"
                    lead={<ModuleIcon name={name} size={18} />}
                    title={moduleName(name)}
                    sub={
                      alternatives.length > 0 &&
                      translate('agentInstall.orAlt', { alts: alternatives.map(moduleName).join(', ') })
                    }
                    end={
                      <Button size="sm" onClick={() => setConnecting(name)}>
                        {translate('agentInstall.connect')}
                      </Button>
                    }
                  />
                ))}
              </Group>
            </section>
          ) : (
            <p className="install-set">
              <Icon name="check" />
              {translate('agentInstall.allSet')}
            </p>
          )}
        </div>
      </Dialog>
      {connecting && <ModuleSettingsDialog name={connecting} onClose={() => setConnecting(null)} />}
    </>
  );
}
