/*
 * Renders the head of a module's page: icon, name, a line on its connection and, except for MCP
 * servers, a menu. The line comes from the rules in connection-rules, fed with the module and its
 * draft. The menu either leads to the modules area or opens the settings dialog, whose intent it
 * keeps in its own state.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useState } from 'react';
import type { AgentModule } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { openAreaPanel } from '@/store/panels';
import { openModulesTab } from '@/ui/window-events';
import { connectionState, type ModuleConnectionDraft, moduleConnectionSummary } from './connection-rules';
import '../access/texts';
import './modules.css';

/**
 * Both values must belong to the same module, because the summary combines the module's state with
 * the event counts of the draft.
 */
export interface PartProps {
  module: AgentModule;
  draft: ModuleConnectionDraft;
}

function ModuleMenu({ module }: { module: AgentModule }) {
  // Doubles as the open flag: null means closed. Only 'disconnect' is handed on as an intent;
  // 'reconnect' opens the same dialog without one.
  const [dialog, setDialog] = useState<'reconnect' | 'disconnect' | null>(null);
  const { module_name: name, display_name } = module;
  return (
    <>
      <Menu
        align="end"
        trigger={
          <IconButton icon="more" size="sm" label={translate('ac.mods.more', { name: display_name })} />
        }
      >
        <MenuItem icon="refresh" onSelect={() => setDialog('reconnect')}>
          {translate('ac.mods.reconnect')}
        </MenuItem>
        <MenuItem
          icon="plug"
          onSelect={() => {
            openModulesTab('org');
            openAreaPanel('modules', name);
          }}
        >
          {translate('ac.mods.inModules')}
        </MenuItem>
        <MenuSeparator />
        <MenuItem tone="danger" onSelect={() => setDialog('disconnect')}>
          {translate('ac.mods.disconnect')}
        </MenuItem>
      </Menu>
      {dialog && (
        <ModuleSettingsDialog
          name={name}
          intent={dialog === 'disconnect' ? dialog : undefined}
          onClose={() => setDialog(null)}
        />
      )}
    </>
  );
}

export function ModuleHead({ module, draft }: PartProps) {
  // The summary's text is used only if `err` is true. A working module with, say, three events
  // therefore reads as connected here, without the count that the list of modules shows.
  const summary = moduleConnectionSummary(module, draft);
  const state = connectionState(module);
  return (
    <div className="amod-head">
      <ModuleLeadIcon module={module} size={24} />
      <div>
        <b>{module.display_name}</b>
        <small data-tone={state === 'ok' || state === 'inactive' ? undefined : 'err'}>
          {summary.err ? summary.text : translate('mods.connected')}
        </small>
      </div>
      {module.kind !== 'mcp' && <ModuleMenu module={module} />}
    </div>
  );
}
