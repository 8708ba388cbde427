/*
 * Shows the modules that are enabled in the agent's draft, each with a summary of its state, and
 * leads to a module's own page or to the page for adding one. If all summaries are the same and
 * none reports a problem, the shared state moves into the sentence at the top and the rows stay
 * short. ConnectionsPane handles loading and errors, so the code inside works on a loaded list.
 */
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { ModuleLeadIcon } from '@/modules/module-lead-icon';
import { PaneAddRow, PaneGroup, PaneItemRow, PaneQuiet } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { moduleConnectionSummary } from './connection-rules';
import { ConnectionsPane } from './connections-pane';
import { useAgentConnections } from './use-agent-connections';

/** Lists the modules that an agent uses. */
export function AgentModulesPage({ agent }: { agent: Agent }) {
  const { go } = useCol();
  const conns = useAgentConnections(agent.id);
  const add = () => go('modules-add');
  const name = { name: agent.name };

  return (
    <ConnectionsPane conns={conns}>
      {(modules) => {
        // Filters by the draft, not by the stored `enabled`, so the list follows the person's
        // latest choice. The filter also drops modules without a draft entry, which is what makes
        // the non-null assertion in the next step valid.
        const shown = modules
          .filter((module) => conns.draft[module.module_name]?.enabled)
          .map((module) => ({
            module,
            summary: moduleConnectionSummary(module, conns.draft[module.module_name]!),
          }));
        // Undefined exactly if no module is enabled; the page then offers only the text and the
        // action to add one.
        const first = shown[0]?.summary;
        if (!first) {
          return (
            <PaneQuiet action={translate('ac.mods.add')} onAction={add}>
              {translate('ac.mods.none', name)}
            </PaneQuiet>
          );
        }
        // Two working modules with three events each count as alike, and so the rows carry no
        // text. With three and two events, or with one failing module, each row shows its own
        // summary. A single module never counts as alike.
        const alike =
          shown.length > 1 && shown.every(({ summary }) => !summary.err && summary.text === first.text);
        // The summary carries no state code, so the tools-only case is recognised by comparing the
        // translated text.
        const lead = () => {
          if (!alike) return translate('ac.mods.lead', name);
          if (first.text === translate('mods.sumToolsOnly')) return translate('ac.mods.leadTools', name);
          return translate('ac.mods.leadSame', { ...name, state: first.text });
        };
        return (
          <>
            <p className="ap-lead">{lead()}</p>
            <PaneGroup>
              {shown.map(({ module, summary }) => (
                <PaneItemRow
                  key={module.module_name}
                  line
                  lead={<ModuleLeadIcon module={module} />}
                  title={module.display_name}
                  sub={alike ? undefined : summary.text}
                  subTone={summary.err ? 'err' : undefined}
                  onClick={() => go('module', { itemKey: module.module_name })}
                />
              ))}
              <PaneAddRow onClick={add}>{translate('ac.mods.add')}</PaneAddRow>
            </PaneGroup>
          </>
        );
      }}
    </ConnectionsPane>
  );
}
