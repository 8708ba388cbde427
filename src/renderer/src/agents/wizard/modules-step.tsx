/*
 * Lists the modules on offer in two groups: those that can be used at once, and those that need a
 * connection first, which stay folded behind a count. A choice is stored in the draft as the
 * module's id, so the list itself can load or change independently of it.
 */
import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ModuleIcon } from '@/ui/module-icon';
import { PaneGroup, PaneItemRow, PaneQuiet } from '@/ui/pane-rows';
import { moduleNeedsConnect } from '../modules/connection-rules';
import type { OfferedModule } from './offered-modules';
import { StepHead } from './step-head';
import type { ModulesProps } from './step-props';

export function ModulesStep({ draft, change, name, modules }: ModulesProps) {
  // Lives only as long as the step is shown, so the second group is folded again when the person
  // comes back.
  const [unfolded, setUnfolded] = useState(false);
  // While `modules` is null, both groups are empty. The page therefore checks `modules` itself to
  // tell loading from a loaded list without usable modules.
  const ready = modules?.filter((module) => !moduleNeedsConnect(module)) ?? [];
  const others = modules?.filter(moduleNeedsConnect) ?? [];

  // Serves both groups. A module that needs a connection has no button to add it, but if it is
  // already chosen, for example by the prefill, the button appears so that it can be removed. The
  // fallback icon spreads the name to take its first whole character, because indexing the string
  // would cut an emoji in half.
  const row = (module: OfferedModule) => {
    const { module_name: id, display_name, icon, description } = module;
    const later = moduleNeedsConnect(module);
    const chosen = draft.modules.includes(id);
    // Builds a new array, since the draft's list is read-only and may be the one from the
    // defaults.
    const toggle = () =>
      change({ modules: chosen ? draft.modules.filter((each) => each !== id) : [...draft.modules, id] });
    return (
      <PaneItemRow
        key={id}
        lead={
          <ModuleIcon
            name={id}
            icon={icon}
            size={20}
            fallback={<span className="wiz-letter">{([...display_name][0] ?? '').toUpperCase()}</span>}
          />
        }
        title={display_name}
        sub={later ? translate('ac.new.connectLater') : description}
        end={
          (chosen || !later) && (
            <Button
              size="sm"
              variant={chosen ? 'ghost' : 'secondary'}
              icon={chosen ? 'check' : undefined}
              aria-pressed={chosen}
              aria-label={`${translate(chosen ? 'ac.new.in' : 'ac.add')}: ${display_name}`}
              onClick={toggle}
            >
              {translate(chosen ? 'ac.new.in' : 'ac.add')}
            </Button>
          )
        }
      />
    );
  };

  return (
    <>
      <StepHead title={translate('ac.new.modsTitle', { name })}>{translate('ac.new.modsLead')}</StepHead>
      {modules === null && <PaneQuiet>{translate('loading')}</PaneQuiet>}
      {modules && ready.length === 0 && <PaneQuiet>{translate('ac.new.modsNone')}</PaneQuiet>}
      {ready.length > 0 && <PaneGroup>{ready.map(row)}</PaneGroup>}
      {others.length > 0 && (
        <div className="wiz-more">
          {unfolded ? (
            <PaneGroup>{others.map(row)}</PaneGroup>
          ) : (
            <PaneQuiet
              action={translate('ac.new.show')}
              icon="chevronDown"
              onAction={() => setUnfolded(true)}
            >
              {translate('ac.new.modsMore', { n: others.length })}
            </PaneQuiet>
          )}
        </div>
      )}
    </>
  );
}
