import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { sentPseudonymMemory } from 'bolm-ui/privacy/sent-memory';
import { type PseudonymSpan, spansFromParts, worthPreviewing } from 'bolm-ui/privacy/spans';
import { getApi } from '@/store/state';
import { isPrivacyOn } from './org-flags';

/** Returns the marks of a text, or null if nothing is replaced in this organisation. */
export async function previewSpans(orgId: string, text: string): Promise<PseudonymSpan[] | null> {
  const answer = await getApi()?.previewPrivacy(orgId, text);
  return answer?.enabled ? spansFromParts(text, answer.parts) : null;
}

/** Updates the marks of a text that has been sent, for example after a term was added from it. */
export async function previewSentPseudonyms(orgId: string, sent: string): Promise<void> {
  const text = sent.trim();
  if (!worthPreviewing(text)) return;
  try {
    const spans = await previewSpans(orgId, text);
    if (spans) sentPseudonymMemory.remember(orgId, text, spans);
  } catch {
    // Without a response, the message gets no new marks.
  }
}

/**
 * Remembers the marks that a text had when it was sent. Those of excluded values are left out, as they were not shown.
 */
export async function rememberSentPseudonyms(
  orgId: string | null,
  sent: string,
  spans: readonly PseudonymSpan[],
): Promise<void> {
  if (!orgId) return;
  const text = sent.trim();
  const replaced = spans.filter(({ original }) => !excludedTermSet.has(orgId, original));
  if (replaced.length > 0) sentPseudonymMemory.remember(orgId, text, replaced);
  else if (worthPreviewing(text) && (await isPrivacyOn(orgId))) await previewSentPseudonyms(orgId, text);
}
