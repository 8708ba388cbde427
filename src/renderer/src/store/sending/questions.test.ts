// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Message } from '@/lib/records/messages';
import { questionFailure } from '@/rules/question-rules';
import { loadLatestMessages } from '@/store/conversations/message-loading';
import { applyMessageUpdate } from '@/store/conversations/messages';
import { AGENT, ME, TestService } from '@/store/testing/service';
import { getState } from '../state';
import { applyTileResult, submitQuestionAnswer } from './questions';

let service: TestService;
let asked: Message;
beforeEach(async () => {
  service = new TestService();
  asked = service.write({
    author: { type: 'agent', id: AGENT },
    meta: { question: { id: 'q', text: 'Which?' }, tile: { rev: 1 } },
  });
  // The answer functions look up the current version of the message in the store and change that,
  // so it has to be loaded first.
  await loadLatestMessages('general');
});

/**
 * Reads the store anew at each call, because updates replace the message instead of changing it.
 */
const meta = () => getState().lists.general?.items[0]?.meta as Record<string, Record<string, unknown>>;
const reply = { option_ids: ['a'] };

test('an answer is shown immediately, then replaced by the one from the service', async () => {
  // `hold` has to come before the submission. Its promise resolves once the request is made, and
  // the test then decides how that request ends.
  const held = service.hold('answerQuestion');
  const submitting = submitQuestionAnswer(asked, reply);
  const request = await held;
  // The provisional answer carries the person's `user_id`. The confirmed one below has a
  // `message_id` instead, which shows that it was replaced and not merged.
  expect(meta().question).toEqual({ id: 'q', text: 'Which?', answer: { ...reply, user_id: ME } });
  request.answer();
  expect(await submitting).toBeNull();
  expect(meta().question?.answer).toEqual({ ...reply, message_id: 'answer' });
});

test('a failed answer is removed, unless another one was confirmed in the meantime', async () => {
  // In the first round nothing else happens, so the provisional answer is reset to `null`. In the
  // second, a confirmed answer arrives during the request and must survive the failure.
  for (const confirmed of [null, { message_id: 'theirs' }]) {
    const held = service.hold('answerQuestion');
    const submitting = submitQuestionAnswer(asked, reply);
    const request = await held;
    if (confirmed) applyMessageUpdate({ ...asked, meta: { question: { id: 'q', answer: confirmed } } });
    request.fail(0);
    expect(await submitting).toBe('errorNetwork');
    expect(meta().question?.answer).toEqual(confirmed);
  }
});

test('an answer counts as sent if the service has stored it, even if its response was lost', async () => {
  const held = service.hold('answerQuestion');
  const submitting = submitQuestionAnswer(asked, reply);
  const request = await held;
  // The service now holds the same options from the same person. The check after the failure finds
  // them, so the submission returns null instead of an error.
  service.change(asked.id, { meta: { question: { id: 'q', answer: { ...reply, user_id: ME } } } });
  request.fail(0);
  expect(await submitting).toBeNull();
});

test('if the service accepts no text beside an option, only the option is sent', async () => {
  // Two requests are expected: the first with option and text, the second with the option alone.
  const [both, alone] = [service.hold('answerQuestion'), service.hold('answerQuestion')];
  const submitting = submitQuestionAnswer(asked, { ...reply, text: 'in red' });
  (await both).fail(422);
  const request = await alone;
  // The second attempt has already replaced the provisional answer, so the text is no longer shown
  // while the request is still open.
  expect(meta().question?.answer).toEqual({ ...reply, user_id: ME });
  request.answer();
  // The second attempt itself succeeds with null. The outer call turns this into `wordsLeft`, so
  // the person learns that the text wasn't sent.
  expect(await submitting).toBe('wordsLeft');
  expect(service.count('answerQuestion')).toBe(2);
});

test('answering a message without a question fails without a request', async () => {
  // The missing question is noticed before anything is shown or sent, hence the count of 0.
  expect(await submitQuestionAnswer({ ...asked, meta: null }, reply)).toBe('errorGone');
  expect(service.count('answerQuestion')).toBe(0);
});

test('if a question was already answered, the refusal contains the existing answer', () => {
  const detail = { code: 'already_answered', answer: { message_id: 'm' } };
  expect(questionFailure(new ApiError(409, '', '', detail))).toEqual({
    key: 'errorAnswered',
    answer: detail.answer,
  });
  expect(questionFailure(new Error('x'))).toEqual({ key: 'errorGeneric' });
});

test('the result of a tile’s action replaces the tile or the whole message, unless it is outdated', () => {
  // A result with only a tile is merged into the current metadata, so the question stays.
  applyTileResult(asked, { tile: { rev: 2 } });
  expect(meta()).toMatchObject({ tile: { rev: 2 }, question: { id: 'q' } });
  // A result with a whole message replaces all metadata, so the question is gone afterwards.
  applyTileResult(asked, { message: { ...asked, meta: { tile: { rev: 3 } } } });
  expect(meta()).toEqual({ tile: { rev: 3 } });
  // These results are older than the current tile.
  applyTileResult(asked, { tile: { rev: 2 } });
  // Revision 2 is lower than the current 3, so the message is ignored just like the bare tile
  // before it.
  applyTileResult(asked, { message: { ...asked, meta: { tile: { rev: 2 } } } });
  applyTileResult(asked, null);
  expect(meta()).toEqual({ tile: { rev: 3 } });
});
