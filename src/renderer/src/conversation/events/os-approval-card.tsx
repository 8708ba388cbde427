/*
 * Shows an agent's request to act on a device, with a countdown while it is open and the outcome
 * afterwards. The state is computed from the metadata and the service's clock on each render, and
 * the texts come from the helpers in os-approval. Long descriptions have to be expanded before the
 * action can be allowed, which the card tracks through what ApprovalWords reports. A decision is
 * sent through decideOn, together with the metadata that turns the card into its decided form.
 */
import { markCharacters } from '@shared/mark-characters';
import { serviceNow } from '@shared/service-clock';
import { StatusChip } from 'bolm-ui/badge';
import { ExpandToggle } from 'bolm-ui/chat/expand-toggle';
import { MessageCard } from 'bolm-ui/chat/message-card';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Icon } from 'bolm-ui/icon';
import { useState } from 'react';
import type { Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { useTickingNow, useTimeText } from '@/runs/clock';
import { decideOn } from '@/store/sending/questions';
import { getApi, useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatClock } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useRequest } from '@/ui/use-request';
import { useOutcomeFocus } from '../body/use-outcome-focus';
import { ApprovalWords } from './approval-words';
import {
  approvalCardState,
  approvalPlace,
  approvalStatus,
  approvalTitle,
  mayDecideApproval,
} from './os-approval';

/** The device on which the person decides, as the service names it. Every computer is a "mac", even with Windows. */
const DEVICE = 'mac';

/** Asks the person whether an agent may do something on one of their devices. */
export function OsApprovalCard({ message }: { message: Message }) {
  const { meta, id } = message;
  const agentId = String(meta?.agent_id);
  const agent = useKnownAgents().byId.get(agentId);
  const myId = useStore((state) => state.profile?.user.id);
  // A function rather than a value, because the state depends on the time and must be computed
  // afresh for each caller.
  const viewNow = () => approvalCardState(meta, serviceNow(), mayDecideApproval(meta, myId));
  // A card that looks expired may turn out to be pending once the service's clock is known.
  useTimeText(() => viewNow().state);
  const view = viewNow();
  const pending = view.state === 'pending';
  // The clock ticks only for a pending card, as a decided or expired one has no countdown.
  useTickingNow(pending);
  // Applies only to the first render. A card that was pending when it appeared keeps its details
  // open after the decision, while one that was already decided starts closed.
  const [details, setDetails] = useState(pending);
  const [cut, setCut] = useState(false);
  // Holds the text that was expanded rather than a flag, so a different summary counts as unread
  // again.
  const [read, setRead] = useState<string | null>(null);
  const { busy, run } = useRequest<'allow' | 'deny'>('osApproval.failed');
  const { outcome, noteDecision } = useOutcomeFocus(pending);

  const summary = typeof meta?.summary === 'string' ? markCharacters(meta.summary) : '';
  const place = approvalPlace(meta, translate);
  const title = approvalTitle(meta, agent?.name ?? translate('osApproval.agent'), currentLang(), translate);
  // Both buttons get exactly the words shown on the card, with deceptive characters already
  // marked. The allow button adds the unread flag, so its value changes when it switches from
  // showing the text to allowing the action.
  const about = [title, place, summary].join('\n');
  // With a shortened text, the first click on the primary button stores the summary as read and
  // the second one allows the action. A text that fits can be allowed at once.
  const unread = cut && read !== summary;
  const decidedAt =
    view.state === 'approved' || view.state === 'denied' ? formatClock(String(meta?.decided_at ?? '')) : '';
  const decide = (allow: boolean) => {
    // Runs before the request, while the card is still pending and its buttons are still there.
    noteDecision();
    const request = () => getApi()!.decideOsApproval(id, allow, DEVICE);
    // Uses the service's clock, like the countdown, so that a wrong clock on the computer doesn't
    // distort the time shown.
    const decided = () => ({
      state: allow ? 'approved' : 'denied',
      decided_on: DEVICE,
      decided_at: new Date(serviceNow()).toISOString(),
    });
    // The outcome is filled in only if the state is still pending, so an answer that has arrived
    // in the meantime isn't replaced.
    void run(allow ? 'allow' : 'deny', () =>
      decideOn(message, request, ({ state }) => state === 'pending' && decided()),
    );
  };
  // Expired and decided cards show the full summary in a plain block when expanded. So does a
  // pending card that this person can't decide; only an actionable card uses ApprovalWords,
  // because only there does a shortened text matter.
  return (
    <div title={formatClock(message.created_at)}>
      <MessageCard
        className="os-approval"
        state={view.state}
        emphasis={pending ? 'strong' : 'quiet'}
        art={<AgentAvatar agentId={agentId} size={32} still />}
        title={title}
        status={
          <>
            {pending && (
              <StatusChip tone="accent" icon="clock">
                {translate('osApproval.waiting')}
              </StatusChip>
            )}
            {view.state === 'approved' && <Icon name="check" size={14} />}
            <span {...outcome}>
              {approvalStatus(view, meta, translate)}
              {decidedAt && ` · ${decidedAt}`}
            </span>
            {!pending && summary && (
              <ExpandToggle
                open={details}
                onToggle={() => setDetails(!details)}
                label={translate(details ? 'osApproval.hideDetails' : 'osApproval.details')}
              />
            )}
          </>
        }
        actions={
          view.actionable && (
            <>
              <ConsentButton
                about={about}
                aria-description={about}
                loading={busy === 'deny'}
                disabled={busy === 'allow'}
                onClick={() => decide(false)}
              >
                {translate('osApproval.deny')}
              </ConsentButton>
              {/* The same button shows all of a long text and then allows the action, so that it keeps the focus. */}
              <ConsentButton
                about={`${unread} ${about}`}
                aria-description={about}
                variant="primary"
                loading={busy === 'allow'}
                disabled={busy === 'deny'}
                onClick={() => (unread ? setRead(summary) : decide(true))}
              >
                {translate(unread ? 'osApproval.showAll' : 'osApproval.allow')}
              </ConsentButton>
            </>
          )
        }
      >
        {(pending || details) && summary && (
          <>
            {place && <p className="msg-hint">{place}</p>}
            {view.actionable ? (
              <ApprovalWords text={summary} whole={read === summary} onCut={setCut} />
            ) : (
              <pre className="os-approval-what bw-scroll">{summary}</pre>
            )}
          </>
        )}
      </MessageCard>
    </div>
  );
}
