import { normalizeTerm } from 'bolm-ui/privacy/excluded-terms';
import { toApiError } from '@/lib/api/api-error';
import type { FeedbackAnswer } from '@/lib/records/pseudonyms';
import { getApi } from '@/store/state';

type Feedback = Parameters<NonNullable<ReturnType<typeof getApi>>['sendPseudoFeedback']>[1];

/**
 * Reports to the service that a value is no personal data. If the response gets lost, the list of exceptions shows
 * whether the report arrived.
 */
export async function sendNotPii(
  orgId: string,
  feedback: Omit<Feedback, 'kind'>,
): Promise<FeedbackAnswer | undefined> {
  const api = getApi()!;
  try {
    return await api.sendPseudoFeedback(orgId, { kind: 'not_pii', ...feedback });
  } catch (failure) {
    if (toApiError(failure).refused) throw failure;
    const term = normalizeTerm(feedback.term);
    const listed = await api.listPseudoExceptions(orgId).catch(() => []);
    const exception = listed.find((each) => normalizeTerm(each.term) === term);
    if (!exception) throw failure;
    return { exception, stored: false };
  }
}
