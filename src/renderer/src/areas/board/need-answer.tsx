import { ConsentButton } from 'bolm-ui/consent-button';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { Skeleton } from 'bolm-ui/skeleton';
import { TextField } from 'bolm-ui/text-field';
import { showToast, withdrawError } from 'bolm-ui/toast';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useKeptText } from '@/composer/use-kept-text';
import type { BoardCard, BoardNeed } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { Markdown } from '@/rich-text/markdown';
import { type OpenSend, openSends } from '@/store/conversations/open-sends';
import { submitQuestionAnswer } from '@/store/sending/questions';
import { discardPending, sendMessage } from '@/store/sending/sending';
import { getState } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatRelative } from '@/ui/dates';
import { useKnownAgents } from '@/ui/known-agents';
import { useAskingMessage } from './use-asking-message';

const DIGITS = 9;

/** Sends the answer as a new message in the card's conversation. `lost` is the last attempt if it got no response. */
async function write(
  { place }: BoardCard,
  text: string,
  lost: RefObject<OpenSend | undefined>,
): Promise<boolean> {
  const { channel_id: channelId, thread_root_id: rootId = null } = place;
  if (!channelId) return false;
  // The last attempt got no response, but its message has arrived in the meantime.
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
  // The text stays in this field, so remove the failed message from the channel, where it could be sent as well. Keep
  // it if no response came: the service may have stored the message, and the next attempt has to look for it.
  lost.current = left && openSends.get(left.tempId);
  if (left && !lost.current) discardPending(left.tempId);
  return false;
}

/** With these errors, the question can't be answered any more. */
const OVER: readonly unknown[] = ['errorAnswered', 'errorExpired', 'errorGone'];

interface BoardNeedAnswerProps {
  card: BoardCard;
  need: BoardNeed;
  /** Whether the card no longer has this need. It is shown only because the person is writing an answer to it. */
  over?: boolean;
  onAnswered: () => void;
  onWriting?: (need: string, writing: boolean) => void;
}

/** Shows what an agent needs from the person, with the options or a field to answer it. */
export function BoardNeedAnswer(props: BoardNeedAnswerProps) {
  const { card, need, over = false, onAnswered, onWriting } = props;
  const { message, question: asked, loading, noteAnswer } = useAskingMessage(card, need);
  const question = over ? null : asked;
  // The text is kept while the person looks at another card.
  const [text, setText] = useKeptText(`need:${need.id}`);
  const [sending, setSending] = useState(false);
  // A second click can arrive before the first one has been rendered.
  const running = useRef(false);
  const lost = useRef<OpenSend>(undefined);
  const { byId, bySlug } = useKnownAgents();
  const agent = byId.get(need.agent_id ?? '');
  /** Identifies the error about an answer. The question's card in the conversation uses the same. */
  const failed = need.message_id ?? need.id;
  const own = text.trim();
  const writing = own !== '';
  useEffect(() => onWriting?.(need.id, writing), [onWriting, need.id, writing]);

  const send = async (work: () => Promise<boolean>) => {
    if (running.current) return;
    running.current = true;
    setSending(true);
    const sent = await work().catch(() => false);
    running.current = false;
    setSending(false);
    if (!sent) return showToast({ title: translate('arb.answerFailed'), tone: 'error', failed });
    withdrawError(failed);
    showToast({ title: translate('arb.answered'), duration: 2500 });
    onAnswered();
  };
  /** Answers the question with the chosen options and with what the person has written beside them. */
  const reply = async (...options: string[]) => {
    const words = question?.allow_other && own ? { text: own } : {};
    const failure = await submitQuestionAnswer(message!, { option_ids: options, ...words });
    if (!failure) setText('');
    const sent = !failure || failure === 'wordsLeft';
    // Hides the question. Text that is left in the field can still be sent as a message.
    if (sent || OVER.includes(failure)) noteAnswer();
    return sent;
  };
  const writeOwn = async () => {
    const sent = await write(card, own, lost);
    if (sent) setText('');
    return sent;
  };
  const sendOwn = () => {
    if (own) void send(() => (question?.allow_other ? reply() : writeOwn()));
  };
  // Another question can appear in the same place. Its buttons then ignore clicks for a moment.
  const about = JSON.stringify([question?.question, question?.options]);

  return (
    <section
      className="bd-need"
      aria-busy={sending || undefined}
      data-question={question ? '' : undefined}
      data-over={over || undefined}
    >
      <header>
        {need.agent_id ? (
          <AgentAvatar agentId={need.agent_id} size={18} state="waiting" still />
        ) : (
          <Icon name="clock" size={14} />
        )}
        <span>
          {agent ? (
            <>
              <b>{agent.name}</b> {translate(asked ? 'arb.asks' : 'arb.needs')}
            </>
          ) : (
            <b>{translate('board.col.waiting')}</b>
          )}
        </span>
        {over ? (
          <small>{translate('board.col.done')}</small>
        ) : (
          message && <small>{formatRelative(message.created_at)}</small>
        )}
      </header>
      {asked?.question ? (
        <Markdown text={asked.question} agentsBySlug={bySlug} />
      ) : (
        <p>{need.text || card.title}</p>
      )}
      {loading && (
        <div role="status" aria-label={translate('arb.answerLoading')}>
          <Skeleton h={36} r={9} />
        </div>
      )}
      {question && question.options.length > 0 && (
        <div className="bd-options">
          {question.options.map(({ id, label }, i) => (
            <ConsentButton
              key={id}
              about={about}
              data-option
              disabled={sending}
              onClick={() => void send(() => reply(id))}
            >
              {i < DIGITS && <Kbd>{String(i + 1)}</Kbd>}
              <span>{label}</span>
            </ConsentButton>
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
              <ConsentButton size="sm" variant="primary" loading={sending} onClick={sendOwn}>
                {translate('arb.send')}
              </ConsentButton>
            ) : (
              <Kbd>↵</Kbd>
            )
          }
        />
      )}
    </section>
  );
}
