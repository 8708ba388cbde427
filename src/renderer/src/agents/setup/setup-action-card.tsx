/*
 * Turns a setup action from a message into a card with a status, facts, an avatar, editable fields
 * and buttons. `setupCardState` derives what the person may do, and `useSetupAction` supplies
 * their edits and the progress of a request. The edits are laid over the action's params, and the
 * facts, the avatar and the title are built from that copy, while the fields, the buttons and the
 * hook get the original action. `adjust` either toggles the fields in the card or, for a new
 * agent, hands the values to the new-agent panel.
 */
import { MessageCard } from 'bolm-ui/chat/message-card';
import { textOf } from 'bolm-ui/fields';
import { runtimeName } from 'bolm-ui/runtime-names';
import { ErrorBox } from 'bolm-ui/tools/error-box';
import type { ReactNode } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { SetupAction } from '@/lib/records/setup';
import { translate } from '@/lib/texts/translate';
import { openNewAgent } from '@/store/panels';
import {
  setupActionEditable,
  setupActionEdits,
  setupActionTarget,
  setupErrorKey,
  stringList,
} from '@/store/sending/setup-actions';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatClock } from '@/ui/dates';
import { errorBoxLabels } from '@/ui/tool-labels';
import { type SetupFact, setupActionFacts } from './card-facts';
import { setupActionButtonKey, setupActionDoneText, setupCardState } from './card-state';
import { SetupButtons } from './setup-buttons';
import { SetupFields } from './setup-fields';
import { setupErrorText, useSetupAction } from './use-setup-action';
import './texts';
import './setup-card.css';

/**
 * Other kinds of state have no entry, so their status line gets no tone.
 */
const TONES = { done: 'ok', failed: 'error' } as const;

const findAgent = (agents: readonly Agent[], reference: string): Agent | undefined => {
  const slug = reference.replace(/^@/, '').toLowerCase();
  if (!slug) return undefined;
  return (
    agents.find(({ id }) => id === reference) ?? agents.find((agent) => agent.slug.toLowerCase() === slug)
  );
};

/**
 * Lists the facts below the title. While the person edits, the name, job and description are left
 * out here; otherwise, they come before the facts from `setupActionFacts`.
 */
function useFacts(action: SetupAction, editing: boolean): SetupFact[] {
  const { type, params = {} } = action;
  const agents = useStore((state) => state.agents);
  const moduleNames = useStore((state) => state.moduleNames);
  const facts = setupActionFacts(action, {
    // A module without a known name is shown by its id, whereas an unknown agent gives undefined
    // and leaves the choice to `setupActionFacts`.
    module: (id) => moduleNames[id] ?? id,
    runtime: runtimeName,
    agent: (reference) => findAgent(agents, reference)?.name,
  });
  if (editing) return facts;
  const own: SetupFact[] = [];
  const job = textOf(params.job);
  if (type === 'create_agent' && job) own.push({ key: 'setupCard.fact.job', value: job, icon: 'edit' });
  if (type === 'create_channel') {
    // One leading # is removed before another is added, so “fairs” and “#fairs” both read
    // “#fairs”. A lone “#” leaves an empty name and adds no fact.
    const name = textOf(params.name).replace(/^#/, '');
    const description = textOf(params.description);
    if (name) own.push({ key: 'setupCard.field.name', value: `#${name}`, icon: 'hash', mono: true });
    if (description) own.push({ key: 'setupCard.field.description', value: description, icon: 'edit' });
  }
  return [...own, ...facts];
}

/** Returns the avatar of the agent that the action is about, even if the agent is yet to be created. */
function useArt({ type, params = {} }: SetupAction, moving: boolean): ReactNode {
  const agents = useStore((state) => state.agents);
  const name = textOf(params.name);
  // An agent that is yet to be created isn't in the store, so its avatar is drawn from the
  // proposed name and colour. It moves only while the action is pending.
  if (type === 'create_agent' && name) {
    return <AgentAvatar seed={name} color={textOf(params.color) || null} size={36} still={!moving} />;
  }
  // `agent_id` is tried before `agent`. If neither leads to an agent in the store, the card has no
  // art.
  const agent = findAgent(agents, textOf(params.agent_id)) ?? findAgent(agents, textOf(params.agent));
  return agent ? <AgentAvatar agentId={agent.id} size={36} still /> : null;
}

interface SetupActionCardProps {
  /** The id of the message that contains the action. */
  id: string;
  channelId: string;
  action: SetupAction;
}

/** The card of an action that the guide suggests. Nothing happens before the person agrees. */
export function SetupActionCard({ id, channelId, action }: SetupActionCardProps) {
  const me = useStore((state) => state.profile?.user.id);
  // An action without a `user_id` is open to everyone, and so is any action as long as the
  // person's own id isn't known. With both ids present, they have to be equal.
  const state = setupCardState(action, !action.user_id || !me || action.user_id === me);
  const setup = useSetupAction({ id, channelId, action });
  const { edits, hint, running } = setup;
  const { type } = action;
  // The card shows what it would send.
  const params = { ...action.params, ...setupActionEdits(action, edits) };
  const edited = { ...action, params };
  // Open fields aren't enough: the action must still be open to this person and have something to
  // edit. A decided card thus never shows fields, whatever `setup.open` says.
  const editing = state.actionable && setup.open && setupActionEditable(action).length > 0;
  const facts = useFacts(edited, editing);
  const art = useArt(edited, state.kind === 'pending');

  // The body text and the facts are shown only in these two states; afterwards, the card shrinks
  // to its status and result.
  const isOpen = state.kind === 'pending' || state.kind === 'running';
  const newAgentName = type === 'create_agent' ? textOf(params.name) : '';
  const doneText = setupActionDoneText(action);
  const status = doneText ? translate(doneText.key, { name: doneText.name }) : translate(state.status);
  // The time of completion is preferred to that of the decision. An open card has false here and
  // shows no time.
  const time = !isOpen && (action.completed_at || action.decided_at);
  // A failure with a known code is explained in the note under the card. Only without such a code
  // does the message of the error itself appear, in the error box, so the two never show together.
  const failureKnown = state.kind === 'failed' && setupErrorKey(action.error?.code);

  const ownError = state.kind === 'failed' && !failureKnown && action.error?.message;
  const hasBody = (isOpen && action.body) || editing || ownError;

  const adjust = () => {
    if (type !== 'create_agent') return setup.setOpen(!setup.open);
    // An empty text becomes undefined, so the panel treats the field as not given.
    const current = (field: string) => textOf(params[field]) || undefined;
    openNewAgent({
      name: current('name'),
      job: current('job'),
      instructions: current('instructions'),
      // The wizard starts with everything that the card shows.
      runtime: textOf(params.runtime) || undefined,
      color: textOf(params.color) || undefined,
      modules: stringList(params.modules),
      setup: { actionId: id, channelId },
    });
  };

  return (
    <MessageCard
      label={action.title}
      art={art}
      title={newAgentName || action.title || translate(setupActionButtonKey(type))}
      status={
        <>
          {newAgentName && isOpen && `${translate('setupCard.newAgent')} · `}
          {status}
          {time && ` · ${formatClock(time)}`}
        </>
      }
      statusTone={TONES[state.kind as keyof typeof TONES]}
      emphasis={state.actionable ? 'strong' : isOpen ? undefined : 'quiet'}
      state={state.kind}
      facts={isOpen ? facts.map(({ key, ...fact }) => ({ ...fact, key: translate(key) })) : undefined}
      note={
        hint ? (
          <span data-tone="warn">{translate(hint)}</span>
        ) : (
          failureKnown && <span data-tone="error">{setupErrorText({ code: action.error?.code })}</span>
        )
      }
      actions={
        (state.actionable || setupActionTarget(action)) && (
          <SetupButtons {...{ action, setup, adjust }} actionable={state.actionable} />
        )
      }
    >
      {hasBody && (
        <>
          {isOpen && action.body && <p>{action.body}</p>}
          {editing && (
            <SetupFields
              action={action}
              values={edits}
              nameError={setup.nameError}
              disabled={running !== null}
              takesFocus={setup.takesFocus}
              onChange={setup.edit}
              onEnter={setup.accept}
            />
          )}
          {ownError && <ErrorBox variant="line" error={ownError} labels={errorBoxLabels()} />}
        </>
      )}
    </MessageCard>
  );
}
