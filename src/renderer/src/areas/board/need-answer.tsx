import { ConsentButton } from 'bolm-ui/consent-button';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { Skeleton } from 'bolm-ui/skeleton';
import { TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useKeptText } from '@/composer/use-kept-text';
import type { BoardCard, BoardNeed } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { Markdown } from '@/rich-text/markdown';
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

/** Nobody will take an answer to the question any more. */
const OVER: readonly unknown[] = ['errorAnswered', 'errorExpired', 'errorGone'];

interface BoardNeedAnswerProps {
  card: BoardCard;
  need: BoardNeed;
  /** The agent has what it needs; only what the person has written is left. */
  over?: boolean;
  onAnswered: () => void;
  onWriting?: (need: string, writing: boolean) => void;
}

/** What an agent needs from the person, and the means to answer right here. */
export function BoardNeedAnswer(props: BoardNeedAnswerProps) {
  const { card, need, over = false, onAnswered, onWriting } = props;
  const { message, question: asked, loading, noteAnswer } = useAskingMessage(card, need);
  const question = over ? null : asked;
  // Whoever looks at another card meanwhile finds their words again.
  const [text, setText] = useKeptText(`need:${need.id}`);
  const [sending, setSending] = useState(false);
  // Two presses can come before the first is drawn.
  const running = useRef(false);
  const lost = useRef<OpenSend>(undefined);
  const { byId, bySlug } = useKnownAgents();
  const agent = byId.get(need.agent_id ?? '');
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
    if (!sent) return showToast({ title: translate('arb.answerFailed'), tone: 'error' });
    showToast({ title: translate('arb.answered'), duration: 2500 });
    onAnswered();
  };
  /** With what the person has written beside the options. */
  const reply = async (...options: string[]) => {
    const words = question?.allow_other && own ? { text: own } : {};
    const failure = await submitQuestionAnswer(message!, { option_ids: options, ...words });
    if (!failure) setText('');
    const sent = !failure || failure === 'wordsLeft';
    // What the person has written can still go out as a message.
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
  // The same place can belong to another question a moment later.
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
