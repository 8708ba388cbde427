import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { showToast } from 'bolm-ui/toast';
import type { PseudoException } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { toastFailure } from '@/ui/use-request';
import { sendNotPii } from './send-not-pii';
import { forgetPseudoTerms, recheckMarksAfterFailure } from './term-lists';
import './texts';

async function includeAgain(orgId: string, { id, term }: PseudoException): Promise<void> {
  excludedTermSet.remove(orgId, term);
  try {
    await getApi()!.deletePseudoException(orgId, id);
    forgetPseudoTerms(orgId);
  } catch (failure) {
    excludedTermSet.add(orgId, term);
    toastFailure('privacy.rejectFailed', failure);
  }
}

/**
 * Reports that a value is no longer replaced. The toast offers to undo this if the service returned the new exception.
 */
export function toastExcluded(orgId: string, title: string, exception: PseudoException | undefined): void {
  showToast({
    title,
    ...(exception && {
      action: {
        label: translate('privacy.undo'),
        onClick: () => void includeAgain(orgId, exception),
      },
    }),
  });
}

/** Stops replacing a value. This needs no confirmation, as the person sees the mark disappear immediately. */
export async function excludeValue(orgId: string, term: string, type: string): Promise<void> {
  const before = excludedTermSet.has(orgId, term);
  excludedTermSet.add(orgId, term);
  try {
    const answer = await sendNotPii(orgId, { term, type, share: false });
    toastExcluded(orgId, translate('privacy.rejectDone', { term }), answer?.exception);
  } catch (failure) {
    if (!before) excludedTermSet.remove(orgId, term);
    recheckMarksAfterFailure(orgId, failure);
    toastFailure('privacy.rejectFailed', failure);
  }
}
