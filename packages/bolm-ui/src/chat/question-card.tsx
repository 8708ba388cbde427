import { type ComponentProps, type ReactNode, useState } from 'react';
import { Checkbox } from '../checkbox';
import { ConsentButton } from '../consent-button';
import { cx } from '../cx';
import { isRecord, recordOf, textOf } from '../fields';
import { Icon } from '../icon';
import { TextField } from '../text-field';
import { LongText } from './text-limit';

interface QuestionOption {
  id: string;
  label: string;
  detail?: string;
}

/** The selected options and the person's own text, if any. */
export interface QuestionReply {
  option_ids: string[];
  text?: string;
}

export interface QuestionView {
  id: string;
  question: string;
  options: QuestionOption[];
  /** The person may also write their own answer. */
  allow_other: boolean;
  multiple: boolean;
  answer: { option_ids: string[]; text: string; user_id: string | null } | null;
}

const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Reads the question in a message. Returns null if it has no id; other missing parts become empty. */
export function readQuestion(value: unknown): QuestionView | null {
  const raw = recordOf(value);
  if (!textOf(raw.id)) return null;
  const answer = isRecord(raw.answer) ? raw.answer : null;
  return {
    id: textOf(raw.id),
    question: textOf(raw.question),
    options: list(raw.options).flatMap((each) => {
      const option = recordOf(each);
      if (!textOf(option.id)) return [];
      return [
        {
          id: textOf(option.id),
          label: textOf(option.label) || textOf(option.id),
          detail: textOf(option.detail),
        },
      ];
    }),
    allow_other: raw.allow_other === true,
    multiple: raw.multiple === true,
    answer: answer && {
      option_ids: list(answer.option_ids).map(textOf),
      text: textOf(answer.text),
      user_id: textOf(answer.user_id) || null,
    },
  };
}

export interface QuestionLabels {
  other: string;
  send: string;
  yours: string;
  answered: string;
  inChat: string;
  errorGone: string;
  errorAnswered: string;
  errorExpired: string;
  errorOwner: string;
  errorInput: string;
  errorNetwork: string;
  errorGeneric: string;
}

export const questionLabels: Record<'de' | 'en', QuestionLabels> = {
  de: {
    other: 'Eigene Antwort',
    send: 'Antworten',
    yours: 'Deine Antwort',
    answered: 'Beantwortet',
    inChat: 'Im Chat beantwortet',
    errorGone: 'Diese Frage ist nicht mehr da.',
    errorAnswered: 'Diese Frage ist schon beantwortet.',
    errorExpired: 'Diese Frage ist abgelaufen.',
    errorOwner: 'Das kann nur der Besitzer des Agents beantworten.',
    errorInput: 'Diese Antwort passt nicht. Prüfe sie und versuche es noch einmal.',
    errorNetwork: 'Keine Verbindung. Versuche es gleich noch einmal.',
    errorGeneric: 'Das hat nicht geklappt. Versuche es noch einmal.',
  },
  en: {
    other: 'Your own answer',
    send: 'Answer',
    yours: 'Your answer',
    answered: 'Answered',
    inChat: 'Answered in the chat',
    errorGone: 'This question is no longer there.',
    errorAnswered: 'This question has already been answered.',
    errorExpired: 'This question has expired.',
    errorOwner: 'Only the agent’s owner can answer this.',
    errorInput: 'This answer doesn’t fit. Check it and try again.',
    errorNetwork: 'No connection. Try again in a moment.',
    errorGeneric: 'That didn’t work. Try again.',
  },
};

interface QuestionCardProps {
  question: QuestionView;
  /** The question as rich text. Without it, the card shows the plain text. */
  asked?: ReactNode;
  labels: QuestionLabels;
  myId?: string | null;
  /** The person answered with a chat message instead. */
  answeredInChat?: boolean;
  /** If its promise is rejected, the card keeps the person's input. */
  onAnswer: (reply: QuestionReply) => Promise<unknown>;
  /** The person's text and its setter, for a parent that keeps the text after the card is gone. */
  written?: readonly [text: string, write: (text: string) => void];
  /** HTML attributes of the text that shows the answer. */
  outcome?: ComponentProps<'span'>;
  /** Shown at the end of the card, such as an error. */
  children?: ReactNode;
  className?: string;
}

export function QuestionCard(props: QuestionCardProps) {
  const { question, labels, myId, answeredInChat, onAnswer, children, className } = props;
  const { options, answer, multiple, allow_other } = question;
  const [ticked, setTicked] = useState<readonly string[]>([]);
  // The agent may have removed an option since.
  const picked = ticked.filter((id) => options.some((option) => option.id === id));
  const ownState = useState('');
  const [own, setOwn] = props.written ?? ownState;
  const [sending, setSending] = useState<string | null>(null);
  const about = JSON.stringify([question.question, options]);
  const words = allow_other ? own.trim() : '';
  const answered = answer !== null || answeredInChat;
  // If the question is answered elsewhere while the person is writing, they keep their text.
  const closed = answered && (!words || words === answer?.text);

  const send = async (reply: QuestionReply, by: string) => {
    if (sending !== null) return;
    setSending(by);
    try {
      await onAnswer(reply);
      setOwn('');
      setTicked([]);
    } catch {
      // The parent shows the error. The input stays for another attempt.
    } finally {
      setSending(null);
    }
  };
  /** Adds the person's own text to the options. */
  const reply = (option_ids: string[]) => ({ option_ids, ...(words && { text: words }) });
  const submit = () => {
    if (!answer && (words || picked.length)) void send(reply(answered ? [] : picked), 'form');
  };

  const chosen = options.filter((option) => answer?.option_ids.includes(option.id));
  const given = [...chosen.map((option) => option.label), answer?.text].filter(Boolean).join(', ');
  const isMine = answer !== null && answer.user_id === (myId ?? null);
  const who = answer ? (isMine ? labels.yours : labels.answered) : labels.inChat;
  const asked = (
    <div className="bw-question-text">{props.asked ?? <LongText text={question.question} />}</div>
  );
  const outcome = (
    <p className="bw-question-answer">
      <Icon name="check" size={14} />
      <span {...props.outcome}>{given ? `${who}: ${given}` : who}</span>
    </p>
  );
  if (closed) {
    return (
      <div className={cx('bw-question', className)} data-answered>
        {asked}
        {outcome}
      </div>
    );
  }
  return (
    <form
      className={cx('bw-question', className)}
      onSubmit={(event) => {
        event.preventDefault();
        submit();
      }}
    >
      {asked}
      {answered ? (
        outcome
      ) : (
        <div className="bw-question-options">
          {options.map((option) =>
            multiple ? (
              <Checkbox
                key={option.id}
                checked={picked.includes(option.id)}
                onChange={(on) =>
                  setTicked(on ? [...picked, option.id] : picked.filter((each) => each !== option.id))
                }
                sub={option.detail}
              >
                {option.label}
              </Checkbox>
            ) : (
              <ConsentButton
                key={option.id}
                about={about}
                loading={sending === option.id}
                disabled={sending !== null}
                onClick={() => void send(reply([option.id]), option.id)}
              >
                <span>
                  {option.label}
                  {/* Inside the button, because the person agrees to the details too. */}
                  {option.detail && <small>{option.detail}</small>}
                </span>
              </ConsentButton>
            ),
          )}
        </div>
      )}
      {(allow_other || multiple) && (
        <div className="bw-question-own">
          {allow_other && (
            <TextField
              label={labels.other}
              quietLabel
              placeholder={labels.other}
              value={own}
              disabled={sending !== null}
              onChange={(event) => setOwn(event.target.value)}
            />
          )}
          {!answer && (
            <ConsentButton
              type="submit"
              about={about}
              variant="primary"
              loading={sending === 'form'}
              disabled={sending !== null || (!words && !picked.length)}
            >
              {labels.send}
            </ConsentButton>
          )}
        </div>
      )}
      {children}
    </form>
  );
}
