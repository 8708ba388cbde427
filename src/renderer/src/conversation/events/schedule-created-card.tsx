/*
 * Renders the card that reports a schedule an agent has created, with buttons to open the agent's
 * schedules and to remove this one. The card works out the agent's name and the readable timing
 * once and hands both to its footer, so the card and the confirm dialog use the same words.
 * Removal goes from the button through the dialog to the API. A decision of `removed` in the
 * message's meta switches the hint and drops the remove button.
 */
import { Button } from 'bolm-ui/button';
import { trimmedText as text } from 'bolm-ui/fields';
import { Icon } from 'bolm-ui/icon';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { decideOn } from '@/store/sending/questions';
import { getApi } from '@/store/state';
import { cronText } from '@/triggers/cron-text';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatClock } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useRequest } from '@/ui/use-request';
import { openAgentEditor } from '../open-agent-editor';
import { BotCard } from './bot-card';

function ScheduleActions({ message, words }: { message: Message; words: { name: string; when: string } }) {
  const { meta } = message;
  const [asking, setAsking] = useState(false);
  const { busy, run } = useRequest('reminders.failed');
  // `messageKind` picks this card only if `agent_id` and `trigger_id` pass its text check, so a
  // missing id doesn't end up here as the text `undefined`.
  const agentId = String(meta?.agent_id);
  const remove = async () => {
    await run('remove', async () => {
      // The last callback yields the new decision only while none is recorded. For an earlier
      // decision it yields false.
      await decideOn(
        message,
        () => getApi()!.deleteAgentTrigger(agentId, String(meta?.trigger_id)),
        ({ decision }) => !decision && { decision: 'removed' },
      );
      showToast({ tone: 'ok', title: translate('reminders.scheduleRemoved') });
    });
    // Comes after the awaited request, so the dialog stays open with its busy state until `run`
    // has resolved.
    setAsking(false);
  };
  return (
    <>
      <Button
        variant="ghost"
        icon="arrowRight"
        onClick={() => openAgentEditor({ agentId, page: 'schedules' })}
      >
        {translate('reminders.view')}
      </Button>
      {meta?.decision !== 'removed' && (
        <Button icon="trash" loading={busy !== null} onClick={() => setAsking(true)}>
          {translate('reminders.scheduleRemove')}
        </Button>
      )}
      {asking && (
        <ConfirmDialog
          title={translate('reminders.scheduleConfirmTitle')}
          confirm={translate('reminders.scheduleRemove')}
          busy={busy !== null}
          onConfirm={() => void remove()}
          onClose={() => setAsking(false)}
        >
          {translate('reminders.scheduleConfirmText', words)}
        </ConfirmDialog>
      )}
    </>
  );
}

/** Says that an agent has set up recurring work for itself. */
export function ScheduleCreatedCard({ message }: { message: Message }) {
  const { meta } = message;
  const agent = useKnownAgents().byId.get(String(meta?.agent_id));
  const name = agent?.name ?? translate('reminders.agent');
  const words = { name, when: cronText(text(meta?.cron)) };
  const removed = meta?.decision === 'removed';
  // An empty prompt leaves out its paragraph in the body.
  const prompt = text(meta?.prompt);
  return (
    <BotCard
      line={translate('reminders.scheduleCreated', words)}
      title={translate('run.source.schedule')}
      meta={`${translate('trigger.for', { name })} · ${formatClock(message.created_at)}`}
      body={
        <>
          {prompt && <p>{prompt}</p>}
          <p className="msg-hint">
            {removed && <Icon name="check" size={13} />}
            {translate(removed ? 'reminders.decided.removed' : 'reminders.scheduleCreatedHint')}
          </p>
        </>
      }
      footer={<ScheduleActions message={message} words={words} />}
    />
  );
}
