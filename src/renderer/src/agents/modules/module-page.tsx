import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import type { AgentModule } from '@/lib/api/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { openAreaPanel } from '@/store/panels';
import type { Agent } from '@/store/records';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { PaneGroup, PaneItemRow, PaneNavRow, PaneSection } from '@/ui/pane-rows';
import { openModulesTab } from '@/ui/window-events';
import { useCol } from '../column/column-context';
import {
  connectionState,
  type ModuleConnectionDraft,
  moduleConnectionSummary,
  toggleSorted,
} from './connection-rules';
import { ModulePane } from './connections-pane';
import { type ApplyConnection, useAgentConnectionsApply } from './use-agent-connections';
import '../access/texts';
import './modules.css';

interface PartProps {
  module: AgentModule;
  draft: ModuleConnectionDraft;
}

function ModuleMenu({ module, onChanged }: { module: AgentModule; onChanged: () => void }) {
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
          onChanged={onChanged}
        />
      )}
    </>
  );
}

function Head({ module, draft, onChanged }: PartProps & { onChanged: () => void }) {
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
      {module.kind !== 'mcp' && <ModuleMenu module={module} onChanged={onChanged} />}
    </div>
  );
}

/** What wakes the agent by itself, told by the module or looked up for it. */
function Events({ module, draft, apply }: PartProps & { apply: ApplyConnection }) {
  const { module_name: name, display_name } = module;
  const entries = (['events', 'polling'] as const).flatMap((list) =>
    module[list].map((event) => ({ list, ...event, on: draft[list].includes(event.event_type) })),
  );
  if (entries.length === 0) return null;
  const allOn = () => {
    const all = (list: AgentModule['events']) => list.map((event) => event.event_type).sort();
    const { events, polling } = draft;
    apply(
      name,
      () => ({ events: all(module.events), polling: all(module.polling) }),
      translate('ac.mods.saved', { name: display_name }),
      () => ({ events, polling }),
    );
  };
  return (
    <PaneSection
      title={translate('ac.mods.events')}
      aside={
        entries.length > 1 &&
        !entries.every(({ on }) => on) && (
          <Button size="sm" variant="ghost" onClick={allOn}>
            {translate('ac.mods.allOnLink')}
          </Button>
        )
      }
    >
      <PaneGroup>
        {entries.map(({ list, event_type: type, label, on }) => {
          const set = (next: boolean) => (now: ModuleConnectionDraft) => ({
            [list]: toggleSorted(now[list], type, next),
          });
          return (
            <PaneItemRow
              key={`${list} ${type}`}
              line
              lead={<Icon name={list === 'polling' ? 'clock' : 'bell'} size={16} />}
              title={label}
              end={
                <Switch
                  label={label}
                  on={on}
                  onChange={(next) =>
                    apply(
                      name,
                      set(next),
                      translate(next ? 'ac.access.on' : 'ac.access.off', { what: label }),
                      set(!next),
                    )
                  }
                />
              }
            />
          );
        })}
      </PaneGroup>
    </PaneSection>
  );
}

function toolsText({ tools }: AgentModule, { blocked }: ModuleConnectionDraft): string {
  const total = tools.length;
  const n = tools.filter((tool) => !blocked.includes(tool.name)).length;
  return n === total ? translate('ac.mods.toolsAll', { n }) : translate('ac.mods.toolsSome', { n, total });
}

/** What one module does for one agent. */
export function AgentModulePage({ agent }: { agent: Agent }) {
  const { go, back } = useCol();
  const { conns, apply } = useAgentConnectionsApply(agent.id);
  const [turningOff, setTurningOff] = useState(false);

  return (
    <ModulePane conns={conns}>
      {(module, draft) => {
        const names = { mod: module.display_name, name: agent.name };
        const turnOff = () => {
          setTurningOff(false);
          apply(
            module.module_name,
            () => ({ enabled: false }),
            translate('ac.mods.offDone', names),
            () => ({ enabled: true }),
          );
          back();
        };
        return (
          <>
            <Head module={module} draft={draft} onChanged={conns.reload} />
            <p className="ap-lead">{translate('ac.mods.detailLead', names)}</p>
            <Events module={module} draft={draft} apply={apply} />
            {module.tools.length > 0 && (
              <PaneSection title={translate('ac.mods.tools')}>
                <PaneGroup>
                  <PaneNavRow
                    icon="code"
                    label={toolsText(module, draft)}
                    onClick={() => go('module-tools', { itemKey: module.module_name })}
                  />
                </PaneGroup>
              </PaneSection>
            )}
            <Button variant="ghost" size="sm" className="amod-off" onClick={() => setTurningOff(true)}>
              {translate('ac.mods.offFor', names)}
            </Button>
            {turningOff && (
              <ConfirmDialog
                mark="plug"
                title={translate('ac.mods.offTitle', names)}
                confirm={translate('ac.mods.offConfirm')}
                onConfirm={turnOff}
                onClose={() => setTurningOff(false)}
              >
                {translate('ac.mods.offText', names)}
              </ConfirmDialog>
            )}
          </>
        );
      }}
    </ModulePane>
  );
}
