/*
 * Connects the kit's question card with the app's sending, kept text and error display. An answer
 * clears the previous error and is then submitted; the submission returns a key if something
 * stands in the way. The key selects the error text and is also thrown, so that the kit learns of
 * the failure. What the person writes is kept under the question's id, apart from other questions.
 */
import {
  QuestionCard,
  type QuestionReply,
  type QuestionView,
  questionLabels,
} from 'bolm-ui/chat/question-card';
import { withdrawError } from 'bolm-ui/toast';
import { ErrorBox } from 'bolm-ui/tools/error-box';
import { useKeptText } from '@/composer/use-kept-text';
import type { Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { submitQuestionAnswer } from '@/store/sending/questions';
import { useStore } from '@/store/state';
import { errorBoxLabels } from '@/ui/tool-labels';
import { useDialogError } from '@/ui/use-dialog-error';
import { MessageText } from './message-text';
import { useOutcomeFocus } from './use-outcome-focus';

interface QuestionMessageCardProps {
  message: Message;
  question: QuestionView;
  answeredInChat: boolean;
}

/** Shows an agent's question. The person picks an answer or writes one. */
export function QuestionMessageCard({ message, question, answeredInChat }: QuestionMessageCardProps) {
  const myId = useStore((state) => state.profile?.user.id);
  const written = useKeptText(`question:${question.id}`);
  const [failure, setFailure] = useDialogError(translate('arb.answerFailed'));
  const { outcome, noteDecision } = useOutcomeFocus(!question.answer);
  const labels = questionLabels[currentLang()];
  const answer = async (reply: QuestionReply) => {
    noteDecision();
    setFailure('');
    const key = await submitQuestionAnswer(message, reply);
    // The key “wordsLeft” shows no error, but it still reaches the throw below. In that case, as
    // after a success, an earlier error for this message is withdrawn.
    if (key && key !== 'wordsLeft') setFailure(labels[key], message.id);
    else withdrawError(message.id);
    // The error makes the kit's card keep what the person has written.
    if (key) throw new Error(key);
  };
  // An error is hidden as soon as the question has an answer, even if a later update brought that
  // answer.
  return (
    <QuestionCard
      className="question-card"
      question={question}
      asked={<MessageText message={message} text={question.question} />}
      labels={labels}
      myId={myId}
      answeredInChat={answeredInChat}
      onAnswer={answer}
      written={written}
      outcome={outcome}
    >
      {failure && !question.answer && <ErrorBox variant="line" error={failure} labels={errorBoxLabels()} />}
    </QuestionCard>
  );
}
