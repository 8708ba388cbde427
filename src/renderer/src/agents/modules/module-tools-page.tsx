/*
 * Lists the tools of one module with a switch for each, grouped into those that seem to read and
 * those that seem to write. The draft stores blocked tools, while the switches show allowed ones,
 * so the value is inverted on display and again on change. The search narrows the tools before
 * they are grouped. Each switch saves immediately through `apply` and passes the opposite change
 * for the undo.
 */
import type { Agent } from '@/lib/records/agents';
import type { AgentModule } from '@/lib/records/modules';
import '@/agents/memories/texts';
import { Icon } from 'bolm-ui/icon';
import { SearchField } from 'bolm-ui/search-field';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { PaneGroup, PaneItemRow, PaneSection } from '@/ui/pane-rows';
import { isReadTool, type ModuleConnectionDraft, toggleSorted } from './connection-rules';
import { ModulePane } from './connections-pane';
import { useAgentConnectionsApply } from './use-agent-connections';
import '../access/texts';

/**
 * Compared with the number of all tools, not of those found: nine tools show no search field, ten
 * do, and the field stays while a search narrows the list.
 */
const SEARCH_FROM = 10;

type Tool = AgentModule['tools'][number];

/**
 * An empty label falls back to the name as well. Each run of underscores and hyphens becomes a
 * single space, so `get_open--issues` reads as "get open issues".
 */
const titleOf = ({ name, label }: Tool) => label || name.replace(/[_-]+/g, ' ');

/** The page on which the person chooses which tools of a module an agent may use. */
export function AgentModuleToolsPage({ agent }: { agent: Agent }) {
  const { conns, apply } = useAgentConnectionsApply(agent.id);
  const [search, setSearch] = useState('');
  // Lower case on both sides makes the search ignore case. If the person types only spaces,
  // nothing is filtered out.
  const query = search.trim().toLowerCase();

  return (
    <ModulePane conns={conns}>
      {({ module_name, display_name, tools }, { blocked }) => {
        // Searches the raw name and the label together, so a tool can be found by either. The
        // default keeps a missing label from being searched as the word "undefined".
        const found = tools.filter(({ name, label = '' }) =>
          `${name} ${label}`.toLowerCase().includes(query),
        );
        const row = (tool: Tool) => {
          const title = titleOf(tool);
          // Inverts `on`, because the list holds what is forbidden: allow(true) takes the name out
          // of `blocked`, allow(false) puts it in. It starts from the choices it is called with,
          // so the other blocked names in them are kept.
          const allow = (on: boolean) => (now: ModuleConnectionDraft) => ({
            blocked: toggleSorted(now.blocked, tool.name, !on),
          });
          return (
            <PaneItemRow
              key={tool.name}
              line
              lead={<Icon name={isReadTool(tool.name) ? 'eye' : 'edit'} />}
              title={title}
              tip={tool.description || tool.name}
              end={
                <Switch
                  label={title}
                  on={!blocked.includes(tool.name)}
                  onChange={(on) =>
                    apply(
                      module_name,
                      allow(on),
                      translate(on ? 'ac.access.on' : 'ac.access.off', { what: title }),
                      allow(!on),
                    )
                  }
                />
              }
            />
          );
        };
        // The two filters are exact opposites, so each found tool lands in one section. The split
        // is a guess from the name and affects only the heading and icon, not whether the agent
        // may use the tool.
        const sections = [
          [translate('ac.mods.read'), found.filter(({ name }) => isReadTool(name))],
          [translate('ac.mods.write'), found.filter(({ name }) => !isReadTool(name))],
        ] as const;
        // A section without tools is left out together with its title. If both are empty, the text
        // at the end takes their place.
        return (
          <>
            <p className="ap-lead">
              {translate('ac.mods.toolsLead', { name: agent.name, mod: display_name })}
            </p>
            {tools.length >= SEARCH_FROM && (
              <SearchField
                value={search}
                placeholder={translate('ac.mods.toolsSearch')}
                onChange={setSearch}
              />
            )}
            {sections.map(
              ([title, group]) =>
                group.length > 0 && (
                  <PaneSection key={title} title={title}>
                    <PaneGroup>{group.map(row)}</PaneGroup>
                  </PaneSection>
                ),
            )}
            {found.length === 0 && <p className="ap-quiet">{translate('ac.mem.noHit')}</p>}
          </>
        );
      }}
    </ModulePane>
  );
}
