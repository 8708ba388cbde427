/*
 * Lists the modules that an agent doesn't have enabled yet and enables the one the person picks.
 * The candidates come from the agent's connections and are grouped into ready modules, MCP modules
 * and, during a search only, modules that must be connected first. A ready module is enabled
 * directly through `apply`. For one that needs connecting, the page remembers its name and opens
 * the settings dialog; an effect adds it once the loaded data shows that it is connected.
 */
import { Button } from 'bolm-ui/button';
import { SearchField } from 'bolm-ui/search-field';
import { useEffect, useEffectEvent, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { AgentModule } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { ModuleSettingsDialog } from '@/modules/module-settings-dialog';
import { useOrgModuleRights } from '@/modules/org-module-rights';
import { PaneGroup, PaneItemRow, PaneLinkRow, PaneSection } from '@/ui/pane-rows';
import { openModulesTab, openSettings } from '@/ui/window-events';
import { moduleNeedsConnect } from './connection-rules';
import { ConnectionsPane } from './connections-pane';
import { useAgentConnectionsApply } from './use-agent-connections';

/**
 * The search field needs more than this many candidates: nine show it, eight don't.
 */
const SEARCH_ABOVE = 8;

/**
 * Puts ready modules before those that need connecting. Comparing a ready one with one that isn't
 * gives 0 - 1 = -1, so the ready one comes first. Two of the same sort give 0, and `||` moves on
 * to the names.
 */
const needsLast = (a: AgentModule, b: AgentModule) =>
  Number(moduleNeedsConnect(a)) - Number(moduleNeedsConnect(b)) ||
  a.display_name.localeCompare(b.display_name);

interface ItemProps {
  module: AgentModule;
  onAdd: () => void;
  onConnect: () => void;
}

/**
 * When the organisation doesn't allow the module, a note replaces the description, which stays
 * available as the tip. The button then remains only for people with `canManage`.
 */
function Item({ module, onAdd, onConnect }: ItemProps) {
  const { canManage } = useOrgModuleRights();
  const needsConnect = moduleNeedsConnect(module);
  // Only an explicit false blocks the module; a missing `org_active` doesn't. A module that needs
  // no connecting keeps its Add button whatever the field says.
  const notAllowed = needsConnect && module.org_active === false;
  const description = module.description ?? undefined;
  return (
    <PaneItemRow
      lead={<ModuleLeadIcon module={module} />}
      title={module.display_name}
      sub={notAllowed ? translate('modmgr.inactiveTile') : description}
      tip={description}
      end={
        (!notAllowed || canManage) && (
          <Button size="sm" onClick={needsConnect ? onConnect : onAdd}>
            {translate(needsConnect ? 'ac.mods.connect' : 'ac.add')}
          </Button>
        )
      }
    />
  );
}

/**
 * Links to the places where other modules can be set up. `later` is the number of connectable
 * modules that the list above leaves out; at 0 their link disappears.
 */
function Elsewhere({ candidates, later }: { candidates: readonly AgentModule[]; later: number }) {
  const { canManage } = useOrgModuleRights();
  // Counts from all candidates rather than the search results, so the number doesn't change while
  // the person types. People with `canManage` get it as a link to the settings, others as a plain
  // sentence.
  const n = candidates.filter(
    (module) => module.kind !== 'mcp' && moduleNeedsConnect(module) && module.org_active === false,
  ).length;
  const toModules = translate('ac.mods.toModules');
  return (
    <PaneSection title={translate('ac.mods.missingHint')}>
      <PaneGroup>
        {later > 0 && (
          <PaneLinkRow bare icon="plug" to={toModules} onClick={() => openModulesTab('org')}>
            {translate('ac.mods.laterN', { n: later })}
          </PaneLinkRow>
        )}
        <PaneLinkRow bare icon="plug" to={toModules} onClick={() => openModulesTab('org')}>
          {translate('ac.mods.toSettings')}
        </PaneLinkRow>
        <PaneLinkRow bare icon="terminal" to={toModules} onClick={() => openModulesTab('mcp')}>
          {translate('ac.mods.mcp')}
        </PaneLinkRow>
        {n > 0 && canManage && (
          <PaneLinkRow
            bare
            icon="settings"
            to={translate('ac.mods.toSettingsPage')}
            onClick={() => openSettings('modules')}
          >
            {translate('ac.mods.blockedAdmin', { n })}
          </PaneLinkRow>
        )}
      </PaneGroup>
      {n > 0 && !canManage && <p className="ap-quiet">{translate('ac.mods.blockedMember', { n })}</p>}
    </PaneSection>
  );
}

/** The page on which the person gives an agent another module. If necessary, they connect it first. */
export function AgentAddModulePage({ agent }: { agent: Agent }) {
  const { conns, apply } = useAgentConnectionsApply(agent.id);
  const [search, setSearch] = useState('');
  // The name of the module whose settings dialog is open, or null. It is separate from `pending`
  // because the dialog may close before the connection shows up in the data.
  const [dialog, setDialog] = useState<string | null>(null);
  /** The name of the module that is added as soon as it is connected. */
  const [pending, setPending] = useState<string | null>(null);
  const { data, draft } = conns;

  // Both functions return just the field that changes, so the module's other choices aren't
  // overwritten. The second is the exact reverse of the first.
  const add = ({ module_name, display_name }: AgentModule) =>
    apply(
      module_name,
      () => ({ enabled: true }),
      translate('ac.mods.added', { name: display_name }),
      () => ({ enabled: false }),
    );

  // Stays undefined while nothing is pending, the data isn't loaded or the module is missing from
  // it. `isReady` is then false and nothing is added.
  const wanted = data?.find((module) => module.module_name === pending);
  const isReady = wanted !== undefined && !moduleNeedsConnect(wanted);
  // As an effect event, this sees the current `draft` and `wanted` without making them
  // dependencies of the effect. Clearing `pending` turns `isReady` false again, which lets a later
  // module trigger the effect. The check of the draft skips a module that has been enabled in the
  // meantime.
  const addWanted = useEffectEvent(() => {
    setPending(null);
    if (wanted && !draft[wanted.module_name]?.enabled) add(wanted);
  });
  useEffect(() => {
    if (isReady) addWanted();
  }, [isReady]);

  return (
    <ConnectionsPane conns={conns}>
      {(modules) => {
        // Reads the draft rather than the loaded data, so a module leaves the list as soon as it
        // is chosen. `filter` creates a new array, which `sort` can reorder without touching
        // `modules`.
        const candidates = modules
          .filter((module) => !draft[module.module_name]?.enabled && !module.retired)
          .sort(needsLast);
        const hasSearch = candidates.length > SEARCH_ABOVE;
        // The text in `search` outlives the field. Without this condition, it would keep hiding
        // modules when there is no field left to clear it.
        const query = hasSearch ? search.trim() : '';
        const words = query.toLowerCase();
        const found = candidates.filter(({ display_name, description }) =>
          `${display_name} ${description ?? ''}`.toLowerCase().includes(words),
        );
        // Modules that need connecting get rows only while there is a query. Otherwise they are
        // just counted for the link in `Elsewhere`, minus those that the organisation forbids.
        const later = found.filter((module) => module.kind !== 'mcp' && moduleNeedsConnect(module));
        const sections = [
          [
            translate('ac.mods.secModules'),
            found.filter((module) => module.kind !== 'mcp' && !moduleNeedsConnect(module)),
          ],
          [translate('ac.mods.secMcp'), found.filter((module) => module.kind === 'mcp')],
          [translate('ac.mods.secLater'), query ? later : []],
        ] as const;
        return (
          <>
            <p className="ap-lead">{translate('ac.mods.addLead')}</p>
            {hasSearch && (
              <SearchField value={search} placeholder={translate('ac.mods.search')} onChange={setSearch} />
            )}
            {candidates.length === 0 && <p className="ap-quiet">{translate('ac.mods.allOn')}</p>}
            {query && found.length === 0 && (
              <p className="ap-quiet">{translate('ac.mods.noMatch', { q: query })}</p>
            )}
            {sections.map(
              ([title, group]) =>
                group.length > 0 && (
                  <PaneSection
                    key={title}
                    title={
                      <>
                        {title} <span className="amod-count">{group.length}</span>
                      </>
                    }
                  >
                    <PaneGroup>
                      {group.map((module) => (
                        <Item
                          key={module.module_name}
                          module={module}
                          onAdd={() => add(module)}
                          onConnect={() => {
                            // Closing the dialog resets only `dialog`. The name stays pending, so
                            // the module is still added if its connection appears in the data
                            // afterwards.
                            setPending(module.module_name);
                            setDialog(module.module_name);
                          }}
                        />
                      ))}
                    </PaneGroup>
                  </PaneSection>
                ),
            )}
            <Elsewhere
              candidates={candidates}
              later={query ? 0 : later.filter((module) => module.org_active !== false).length}
            />
            {dialog && <ModuleSettingsDialog name={dialog} onClose={() => setDialog(null)} />}
          </>
        );
      }}
    </ConnectionsPane>
  );
}
