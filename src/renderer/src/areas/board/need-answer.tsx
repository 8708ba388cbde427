import { Button } from 'bolm-ui/button';
import type { QuestionReply } from 'bolm-ui/chat/question-card';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { Skeleton } from 'bolm-ui/skeleton';
import { TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { type RefObject, useRef, useState } from 'react';
import { useKeptText } from '@/composer/use-kept-text';
import type { BoardCard, BoardNeed } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { type OpenSend, openSends } from '@/store/open-sends';
import { submitQuestionAnswer } from '@/store/questions';
import { discardPending, sendMessage } from '@/store/sending';
import { getState } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatRelative } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useAskingMessage } from './use-asking-message';

const DIGITS = 9;

/** As a new message where the matter lives. `lost` is the last try, when no answer came to it. */
async function write(
  { place }: BoardCard,
  text: string,
  lost: RefObject<OpenSend | undefined>,
): Promise<boolean> {
  const { channel_id: channelId, thread_root_id: rootId = null } = place;
  if (!channelId) return false;
  // It has turned up since.
  if (lost.current?.found && lost.current.entry.content === text) return true;
  const leftOver = () =>
    getState().pending.findLast(
      (entry) =>
        entry.failed &&
        entry.channelId === channelId &&
        (entry.threadRootId || null) === rootId &&
        entry.content === text &&
        !entry.attachments,
    );
  if (await sendMessage(channelId, text, rootId, leftOver()?.tempId)) return true;
  const left = leftOver();
  // The text stays in the field here; a second copy waiting in the channel could go out as well. Where no answer came,
  // the service may have the message: the next try has to know of this one.
  lost.current = left && openSends.get(left.tempId);
  if (left && !lost.current) discardPending(left.tempId);
  return false;
}

interface BoardNeedAnswerProps {
  card: BoardCard;
  need: BoardNeed;
  onAnswered: () => void;
}

/** What an agent needs from the person, and the means to answer right here. */
export function BoardNeedAnswer({ card, need, onAnswered }: BoardNeedAnswerProps) {
  const { message, question, loading, noteAnswer } = useAskingMessage(card, need);
  // Whoever looks at another card meanwhile finds their words again.
  const [text, setText] = useKeptText(`need:${need.id}`);
  const [sending, setSending] = useState(false);
  // Two presses can come before the first is drawn.
  const running = useRef(false);
  const lost = useRef<OpenSend>(undefined);
  const agent = useKnownAgents().byId.get(need.agent_id ?? '');
  const own = text.trim();

  const send = async (work: () => Promise<boolean>) => {
    if (running.current) return;
    running.current = true;
    setSending(true);
    const sent = await work().catch(() => false);
    running.current = false;
    setSending(false);
    if (!sent) return showToast({ title: translate('arb.answerFailed'), tone: 'error' });
    setText('');
    showToast({ title: translate('arb.answered'), duration: 2500 });
    onAnswered();
  };
  const reply = async (answer: QuestionReply) => {
    const sent = (await submitQuestionAnswer(message!, answer)) === null;
    if (sent) noteAnswer();
    return sent;
  };
  const sendOwn = () => {
    if (!own) return;
    void send(() => (question?.allow_other ? reply({ option_ids: [], text: own }) : write(card, own, lost)));
  };

  return (
    <section className="bd-need" aria-busy={sending || undefined} data-question={question ? '' : undefined}>
      <header>
        {need.agent_id ? (
          <AgentAvatar agentId={need.agent_id} size={18} state="waiting" still />
        ) : (
          <Icon name="clock" size={14} />
        )}
        <span>
          {agent ? (
            <>
              <b>{agent.name}</b> {translate(question ? 'arb.asks' : 'arb.needs')}
            </>
          ) : (
            <b>{translate('board.col.waiting')}</b>
          )}
        </span>
        {message && <small>{formatRelative(message.created_at)}</small>}
      </header>
      <p>{question?.question || need.text || card.title}</p>
      {loading && (
        <div role="status" aria-label={translate('arb.answerLoading')}>
          <Skeleton h={36} r={9} />
        </div>
      )}
      {question && question.options.length > 0 && (
        <div className="bd-options">
          {question.options.map(({ id, label }, i) => (
            <Button
              key={id}
              data-option
              disabled={sending}
              onClick={() => void send(() => reply({ option_ids: [id] }))}
            >
              {i < DIGITS && <Kbd>{String(i + 1)}</Kbd>}
              <span>{label}</span>
            </Button>
          ))}
        </div>
      )}
      {!loading && (!question || question.allow_other) && (
        <TextField
          label={translate('arb.ownAnswer')}
          quietLabel
          placeholder={translate('arb.ownAnswer')}
          value={text}
          disabled={sending}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || event.shiftKey) return;
            event.preventDefault();
            sendOwn();
          }}
          end={
            own ? (
              <Button size="sm" variant="primary" loading={sending} onClick={sendOwn}>
                {translate('arb.send')}
              </Button>
            ) : (
              <Kbd>↵</Kbd>
            )
          }
        />
      )}
    </section>
  );
}
