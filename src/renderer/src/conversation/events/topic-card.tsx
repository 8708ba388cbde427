/*
 * Renders the card for an agent's topic event, with its summary, open points and an undo button.
 * `topicView` turns the message's meta into what is shown: the text keys, the optional parts and
 * whether undo is offered. Undoing sends the message's id to the API through `decideOn`, inside a
 * `useRequest` run whose busy state drives the button.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { decideOn } from '@/store/sending/questions';
import { getApi } from '@/store/state';
import { formatClock } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useRequest } from '@/ui/use-request';
import { topicView } from './agent-event-rules';
import { BotCard } from './bot-card';

export function TopicCard({ message }: { message: Message }) {
  const view = topicView(message.meta);
  // An agent that isn't in the map gets a general label, so the texts below still have a name to
  // fill in.
  const agent = useKnownAgents().byId.get(String(message.meta?.agent_id));
  const name = agent?.name ?? translate('selfEdit.agent');
  const { busy, run } = useRequest('topic.failed');
  // The last callback offers `reverted` only while no decision is recorded, and yields false
  // otherwise.
  const revert = () =>
    void run('revert', () =>
      decideOn(
        message,
        () => getApi()!.revertTopic(message.id),
        ({ decision }) => !decision && { decision: 'reverted' },
      ),
    );
  return (
    <BotCard
      line={translate(view.titleKey, { name, title: view.topic })}
      title={translate('bot.memory')}
      meta={`${translate('trigger.for', { name })} · ${formatClock(message.created_at)}`}
      body={
        <>
          {view.summary && <p>{view.summary}</p>}
          {view.openPoints.length > 0 && (
            <div>
              <b>{translate('topic.open')}</b>
              <ul>
                {view.openPoints.map((point, i) => (
                  <li key={i}>{point}</li>
                ))}
              </ul>
            </div>
          )}
          {view.hintKey && (
            <p className="msg-hint">
              {view.reverted && <Icon name="check" size={13} />}
              {translate(view.hintKey, { name })}
            </p>
          )}
        </>
      }
      footer={
        view.canUndo && (
          <Button icon="refresh" loading={busy !== null} onClick={revert}>
            {translate('topic.revert')}
          </Button>
        )
      }
    />
  );
}
