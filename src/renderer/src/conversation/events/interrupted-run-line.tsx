/*
 * Tells the person why an agent's run was interrupted and offers to start it again. The reason
 * selects both icon and text, while the hint and the button depend on whether a retry is possible
 * or already under way.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { restartRun } from '@/store/agents/runs';
import { decideOn } from '@/store/sending/questions';
import { formatClock } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useRequest } from '@/ui/use-request';
import { interruptHintKey, interruptReason, retryMinutes } from './agent-event-rules';

/**
 * Indexed directly with the result of interruptReason, so each reason it can return needs an icon
 * here.
 */
const ICONS = { timeout: 'clock', throttled: 'clock', restart: 'refresh', connection: 'wifiOff' } as const;

export function InterruptedRunLine({ message }: { message: Message }) {
  const { meta } = message;
  const reason = interruptReason(meta);
  const agent = useKnownAgents().byId.get(String(meta?.agent_id));
  const { busy, run } = useRequest('interrupt.failed');
  // Once the metadata says retrying, the button below disappears, so the same interruption can't
  // be retried again from this line. If retrying is already set, the callback changes nothing.
  const retry = () =>
    void run('retry', () =>
      decideOn(
        message,
        () => restartRun(String(meta?.run_id)),
        ({ retrying }) => !retrying && { retrying: true },
      ),
    );
  return (
    <div className="msg-outcome" title={formatClock(message.created_at)}>
      <p>
        <Icon name={ICONS[reason]} size={13} />
        {translate(`interrupt.${reason}`, { name: agent?.name ?? translate('interrupt.agent') })}
      </p>
      <p className="msg-hint">{translate(interruptHintKey(meta), { min: retryMinutes(meta) })}</p>
      {Boolean(meta?.retry) && !meta?.retrying && (
        <Button size="sm" icon="refresh" loading={busy !== null} onClick={retry}>
          {translate('interrupt.retry')}
        </Button>
      )}
    </div>
  );
}
