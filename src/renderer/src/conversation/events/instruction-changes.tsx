/*
 * Shows an agent's changes to its own instructions as one line with a dialog, and lets the person
 * decide on them. The card turns each message into a view with instructionChangeView, and the
 * layout follows from the number of messages and from which views are still undecided. A single
 * change has its buttons in the footer, while several become a list whose items carry their own.
 * Decisions go through decideOn, which receives both the request and the metadata that records the
 * outcome.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { type TextKey, translate } from '@/lib/texts/translate';
import { INSTRUCTION_ACTION_KEYS, type InstructionAction } from '@/rules/instruction-actions';
import { decideOn } from '@/store/sending/questions';
import { getApi } from '@/store/state';
import { formatClock } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useRequest } from '@/ui/use-request';
import { openAgentEditor } from '../open-agent-editor';
import { instructionChangeView } from './agent-event-rules';
import { BotCard } from './bot-card';

/** Shows the buttons for a change. With `only`, these are just the ones that decide about a proposal. */
function InstructionChangeActions({ message, only = false }: { message: Message; only?: boolean }) {
  const { meta } = message;
  const { busy, run } = useRequest<InstructionAction>('selfEdit.failed');
  const agentId = String(meta?.agent_id);
  const versionId = String(meta?.version_id);
  const { reason, actions: all } = instructionChangeView(meta);
  // Below the line in the conversation, "revert" is left out, since it undoes a change rather than
  // answering a proposal.
  const actions = all.filter((action) => !only || action !== 'revert');
  // The action doubles as the busy value, so its button shows the progress while the others are
  // disabled. The last callback forms the decision from the action's name, for example "accept"
  // gives "accepted", and yields nothing if a decision is already there.
  const decide = (action: InstructionAction) =>
    void run(action, () =>
      decideOn(
        message,
        () => getApi()!.decideInstructionVersion(agentId, versionId, action),
        ({ decision }) => !decision && { decision: `${action}ed` },
      ),
    );
  return (
    <div className="msg-actions">
      {!only && (
        <Button
          size="sm"
          variant="ghost"
          onClick={() => openAgentEditor({ agentId, page: 'job', versionId })}
        >
          {translate('selfEdit.view')}
        </Button>
      )}
      {actions.map((action) => (
        <ConsentButton
          key={action}
          about={`${versionId} ${reason}`}
          size="sm"
          variant={action === 'accept' ? 'primary' : 'ghost'}
          loading={busy === action}
          disabled={busy !== null && busy !== action}
          onClick={() => decide(action)}
        >
          {translate(INSTRUCTION_ACTION_KEYS[action])}
        </ConsentButton>
      ))}
    </div>
  );
}

const Decided = ({ hintKey }: { hintKey: TextKey }) => (
  <p className="msg-hint">
    <Icon name="check" size={13} />
    {translate(hintKey)}
  </p>
);

function InstructionChangeItem({ message, name }: { message: Message; name: string }) {
  const view = instructionChangeView(message.meta);
  // The id ends in "-item" to differ from the plain "msg-" id that EventTile gives a message. The
  // attribute is undefined rather than false, because React would write a false data attribute as
  // the text "false".
  return (
    <li id={`msg-${message.id}-item`} data-proposed={(view.proposal && !view.decided) || undefined}>
      <p>
        <time>{formatClock(message.created_at)}</time>{' '}
        {view.reason || translate(view.titleKey, { name, reason: '' })}
      </p>
      {view.decided && <Decided hintKey={view.hintKey} />}
      <InstructionChangeActions message={message} />
    </li>
  );
}

/** Shows what an agent has changed, or would like to change, in its own instructions. */
export function InstructionChangesCard({ items }: { items: readonly Message[] }) {
  // The list must not be empty. The first message supplies the agent and the time for the whole
  // card, so the items should belong to one agent.
  const head = items[0]!;
  const agent = useKnownAgents().byId.get(String(head.meta?.agent_id));
  const name = agent?.name ?? translate('selfEdit.agent');
  const views = items.map((item) => instructionChangeView(item.meta));
  const first = views[0]!;
  const single = items.length === 1;
  const open = views.filter((view) => !view.decided);
  // An undecided proposal takes priority for the hint, since it waits for an answer. With an
  // undecided change followed by an undecided proposal, the proposal's hint is shown. If
  // everything is decided, there is no hint.
  const hint = open.find((view) => view.proposal) ?? open[0];
  // A single open proposal offers its buttons twice: below the line without the view button, and
  // in the dialog's footer with it.
  return (
    <BotCard
      line={
        single
          ? translate(first.titleKey, { name, reason: first.reason })
          : translate('selfEdit.changedMany', { name, n: items.length }).replace(/:$/, '')
      }
      title={translate('bot.instructions')}
      meta={`${translate('trigger.for', { name })} · ${formatClock(head.created_at)}`}
      body={
        <>
          {!single && (
            <ul className="msg-changes">
              {items.map((item) => (
                <InstructionChangeItem key={item.id} message={item} name={name} />
              ))}
            </ul>
          )}
          {single && first.decided && <Decided hintKey={first.hintKey} />}
          {hint && <p className="msg-hint">{translate(hint.hintKey)}</p>}
        </>
      }
      footer={single && <InstructionChangeActions message={head} />}
      inline={single && first.proposal && !first.decided && <InstructionChangeActions message={head} only />}
    />
  );
}
