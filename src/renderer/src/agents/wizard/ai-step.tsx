/*
 * Lets the person choose what the new agent runs on: `zavi` or one of their own accounts. The
 * choice lives in the wizard's `draft` and is altered through `change`, while the store says which
 * accounts are connected. That decides whether a click on an account selects it or opens the
 * settings. An external runtime also brings up the workshop switch.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { RuntimeLogo } from 'bolm-ui/runtime';
import { runtimeName } from 'bolm-ui/runtime-names';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { PaneChoices, PaneGroup, SwitchRow } from '@/ui/pane-rows';
import { isExternalRuntime } from '@/ui/runtime-ack/runtime-ack';
import { openSettings } from '@/ui/window-events';
import { StepHead } from './step-head';
import type { StepProps } from './step-props';
import '../ai/texts';

/**
 * `id` is the runtime in the draft, `field` the name of the account's connection state below. `as
 * const` keeps the literal types, which the lookup by `field` relies on.
 */
const OWN_ACCOUNTS = [
  { id: 'claude_code', field: 'claude', sub: 'ac.ai.claude' },
  { id: 'codex', field: 'codex', sub: 'ac.ai.codex' },
] as const;

export function AiStep({ draft, change, name }: StepProps) {
  // Selects just the state, so other changes to the account don't render this step again.
  const claude = useStore((state) => state.claude?.state);
  const codex = useStore((state) => state.codex?.state);
  return (
    <>
      <StepHead title={translate('ac.new.aiTitle', { name })}>{translate('ac.new.aiLead')}</StepHead>
      <PaneChoices label={translate('ac.page.ai')}>
        <ChoiceRow
          on={draft.runtime === 'zavi'}
          lead={<RuntimeLogo id="zavi" size={28} />}
          title={runtimeName('zavi')}
          sub={translate('ac.new.aiZavi')}
          onClick={() => change({ runtime: 'zavi' })}
        />
        {OWN_ACCOUNTS.map(({ id, field, sub }) => {
          // Any other state, or none yet, counts as not connected. The mark on the row follows the
          // draft alone, so a runtime chosen earlier stays marked if its account is disconnected;
          // a click then opens the settings and leaves the draft as it is.
          const connected = { claude, codex }[field] === 'connected';
          return (
            <ChoiceRow
              key={id}
              on={draft.runtime === id}
              lead={<RuntimeLogo id={id} size={28} />}
              title={runtimeName(id)}
              sub={`${translate(sub)} ${translate(connected ? 'ac.ai.connected' : 'ac.ai.notConnected')}`}
              onClick={() => (connected ? change({ runtime: id }) : openSettings('runtimes'))}
            />
          );
        })}
      </PaneChoices>
      {isExternalRuntime(draft.runtime) && (
        <div className="wiz-more">
          <PaneGroup>
            <SwitchRow
              title={translate('wizard.workshop')}
              label={translate('wizard.workshop')}
              sub={translate(draft.runtime === 'codex' ? 'wizard.workshopDescCodex' : 'wizard.workshopDesc')}
              on={draft.workshop}
              onChange={(workshop) => change({ workshop })}
            />
          </PaneGroup>
        </div>
      )}
    </>
  );
}
