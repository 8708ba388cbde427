/*
 * Lets a person pick which runtime an agent thinks with and, for an external one, whether it has a
 * workshop. The rows come from a fixed list; a click either saves through the column's `patch` or,
 * if the needed account isn't connected, opens the settings. The page holds no state of its own:
 * the agent record, the column's detail and the store's account states decide what is shown, so a
 * saved choice appears once the record changes.
 */
import { ChoiceRow } from 'bolm-ui/choice-row';
import { Icon } from 'bolm-ui/icon';
import { RuntimeLogo } from 'bolm-ui/runtime';
import { runtimeName } from 'bolm-ui/runtime-names';
import { TextField } from 'bolm-ui/text-field';
import type { Agent, AgentRuntime } from '@/lib/records/agents';
import { type TextKey, translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { PaneChoices, PaneGroup, PaneSection, SwitchRow } from '@/ui/pane-rows';
import { isExternalRuntime } from '@/ui/runtime-ack/runtime-ack';
import { useRuntimeAck } from '@/ui/runtime-ack/use-runtime-ack';
import { openSettings } from '@/ui/window-events';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import './texts';

/**
 * One row of the choice. `sub` is the line under the name, and `account.connect` replaces it while
 * the account isn't connected.
 */
interface RuntimeChoice {
  id: AgentRuntime;
  sub: TextKey;
  /** The person's own account that the runtime needs, if any. */
  account?: { field: 'claude' | 'codex'; connect: TextKey };
}

/**
 * The rows appear in this order. `field` must be one of the names that `isReady` looks up, and an
 * entry without `account` can be chosen at any time.
 */
const AGENT_RUNTIMES: readonly RuntimeChoice[] = [
  { id: 'zavi', sub: 'ac.ai.zavi' },
  {
    id: 'claude_code',
    sub: 'ac.ai.claude',
    account: { field: 'claude', connect: 'ac.ai.claudeConnect' },
  },
  { id: 'codex', sub: 'ac.ai.codex', account: { field: 'codex', connect: 'ac.ai.codexConnect' } },
];

/** Shows that the organisation hasn't confirmed external runtimes yet, and who can. */
function AckHint({ orgId }: { orgId: string }) {
  const { ack } = useRuntimeAck(orgId);
  // Shows nothing while the answer is still missing, so the hint doesn't flash up for an
  // organisation that has already confirmed.
  if (!ack || ack.acknowledged) return null;
  return (
    <p className="ap-hint">
      <Icon name="lock" size={14} />
      <span>{translate(ack.can_acknowledge ? 'rack.pickerAdmin' : 'rack.pickerMember')}</span>
    </p>
  );
}

/** The page on which the person chooses the agent's runtime. Every choice is saved immediately. */
export function AgentAiPage({ agent }: { agent: Agent }) {
  const { detail, patch } = useCol();
  // Until the store has an entry for the account, this is undefined, which `isReady` treats as not
  // connected.
  const claude = useStore((state) => state.claude?.state);
  const codex = useStore((state) => state.codex?.state);
  const orgId = useStore((state) => state.contextOrgId);
  const { name, environment_access: workshop, runtime_model_label: model, runtime_model_note: note } = agent;
  // An agent without a stored runtime counts as `zavi`, so that row is marked as chosen.
  const runtime = agent.runtime ?? 'zavi';
  const external = isExternalRuntime(runtime);
  // The agent record wins, then the loaded detail, and without either value an external runtime
  // counts as having a workshop. `??` skips null and undefined but keeps false, so a workshop that
  // was switched off stays off here.
  const hasWorkshop = workshop ?? detail?.environment_access ?? external;

  const isReady = ({ account }: RuntimeChoice) =>
    !account || { claude, codex }[account.field] === 'connected';
  const choose = (choice: RuntimeChoice) => {
    // A click on the current runtime would otherwise save again and announce a change that didn't
    // happen.
    if (choice.id === runtime) return;
    // Nothing is saved on this path. The person connects the account in the settings and then has
    // to choose the runtime again.
    if (!isReady(choice)) return openSettings('runtimes');
    // An external runtime can do little without the workshop, the agent's own environment. Switch that on unless the
    // person has switched it off.
    const withWorkshop = isExternalRuntime(choice.id) && workshop === undefined;
    // The third argument holds the previous values for undoing. Going from `zavi` to `claude_code`
    // with no stored workshop value sends `runtime: 'claude_code'` and `environment_access: true`;
    // if the value is false, only the runtime is sent, because spreading false adds no field.
    void patch(
      { runtime: choice.id, ...(withWorkshop && { environment_access: true }) },
      translate('ac.ai.now', { name: runtimeName(choice.id) }),
      { runtime, ...(withWorkshop && { environment_access: undefined }) },
    );
  };

  // `AckHint` has the runtime as its key, so a change between two external runtimes mounts it
  // afresh and its hook starts over.
  return (
    <AgentPaneScroll>
      <p className="ap-lead">{translate('ac.ai.lead', { name })}</p>
      <PaneChoices label={translate('ac.page.ai')}>
        {AGENT_RUNTIMES.map((choice) => (
          <ChoiceRow
            key={choice.id}
            lead={<RuntimeLogo id={choice.id} size={28} />}
            title={runtimeName(choice.id)}
            sub={translate(choice.account && !isReady(choice) ? choice.account.connect : choice.sub)}
            on={choice.id === runtime}
            onClick={() => choose(choice)}
          />
        ))}
      </PaneChoices>
      {orgId && external && <AckHint key={runtime} orgId={orgId} />}
      {model && (
        <PaneSection title={translate('ac.ai.model')}>
          <TextField
            label={translate('ac.ai.model')}
            quietLabel
            readOnly
            value={model}
            title={note ?? undefined}
            hint={note}
          />
        </PaneSection>
      )}
      {external && (
        <PaneSection title={translate('wizard.workshop')}>
          <PaneGroup>
            <SwitchRow
              title={translate('ac.ai.workshop')}
              label={translate('ac.ai.workshop')}
              sub={translate(runtime === 'codex' ? 'wizard.workshopDescCodex' : 'wizard.workshopDesc')}
              on={hasWorkshop}
              onChange={(on) =>
                void patch({ environment_access: on }, translate(on ? 'ac.ai.wsOn' : 'ac.ai.wsOff'), {
                  environment_access: hasWorkshop,
                })
              }
            />
          </PaneGroup>
        </PaneSection>
      )}
    </AgentPaneScroll>
  );
}
