/*
 * Shows one module of one agent: its head, switches for its events, a row that leads to its tools,
 * and a button that turns it off for this agent. Each change goes through `apply`, which saves it
 * immediately and is also given the reverse change, so that the toast can offer an undo.
 * ModulePane finds the module and its draft, and the parts render from these two. Turning off asks
 * for confirmation first and then leaves the page.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { AgentModule } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { PaneGroup, PaneItemRow, PaneNavRow, PaneSection } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { type ModuleConnectionDraft, toggleSorted } from './connection-rules';
import { ModulePane } from './connections-pane';
import { type ApplyConnection, useAgentConnectionsApply } from './use-agent-connections';
import '../access/texts';
import './modules.css';
import { ModuleHead, type PartProps } from './module-head';

/** Switches for the events that wake the agent: reported by the module, or looked up regularly by the service. */
function Events({ module, draft, apply }: PartProps & { apply: ApplyConnection }) {
  const { module_name: name, display_name } = module;
  // Joins both lists into one for display, reported events first. Each entry remembers its `list`,
  // because a switch must change the right one, and because the row key needs it to stay unique if
  // both lists hold the same event type.
  const entries = (['events', 'polling'] as const).flatMap((list) =>
    module[list].map((event) => ({ list, ...event, on: draft[list].includes(event.event_type) })),
  );
  // A module without events gets no section at all, not even a title.
  if (entries.length === 0) return null;
  const allOn = () => {
    // Sorts like connectionDraftOf does, so that the result compares as equal to a draft with the
    // same choices. The sort works on the new array from map, not on the module's list.
    const all = (list: AgentModule['events']) => list.map((event) => event.event_type).sort();
    // Holds on to the lists from before the change. The undo puts back exactly this selection,
    // which may have been partly on, instead of switching everything off.
    const { events, polling } = draft;
    apply(
      name,
      () => ({ events: all(module.events), polling: all(module.polling) }),
      translate('ac.mods.saved', { name: display_name }),
      () => ({ events, polling }),
    );
  };
  // The button for switching all on appears only with at least two entries of which one or more
  // are off. For a single entry its own switch is enough.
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
          // Builds a change for this event only, based on the choices it is called with and not on
          // the rendered draft. With ['a', 'c'] and type 'b', set(true) gives ['a', 'b', 'c'] and
          // set(false) takes 'b' out again, so one helper serves both the change and its undo.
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
  // Counts from the module's tools, so a blocked name that no longer matches a tool doesn't lower
  // the number. With five tools of which two are blocked, n is 3 and the text names both 3 and 5.
  const n = tools.filter((tool) => !blocked.includes(tool.name)).length;
  return n === total ? translate('ac.mods.toolsAll', { n }) : translate('ac.mods.toolsSome', { n, total });
}

/** The settings of one module for one agent. */
export function AgentModulePage({ agent }: { agent: Agent }) {
  const { go, back } = useCol();
  const { conns, apply } = useAgentConnectionsApply(agent.id);
  // Only opens the confirmation. Nothing is saved until the person confirms, and closing the
  // dialog just resets this.
  const [turningOff, setTurningOff] = useState(false);

  return (
    <ModulePane conns={conns}>
      {(module, draft) => {
        // Fills the placeholders of all the texts below that name both the module and the agent.
        const names = { mod: module.display_name, name: agent.name };
        // Closes the dialog, starts saving and goes back without waiting for the result. Success
        // or failure is then reported by a toast. The change contains just `enabled`, and so does
        // its undo, so neither of them names the event and tool choices.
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
        // ModulePane calls this only when it has both the module and its draft, so no part below
        // needs to handle a missing one.
        return (
          <>
            <ModuleHead module={module} draft={draft} />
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
