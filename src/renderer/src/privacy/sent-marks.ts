import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { sentPseudonymMemory } from 'bolm-ui/privacy/sent-memory';
import { type PseudonymSpan, spansFromParts, worthPreviewing } from 'bolm-ui/privacy/spans';
import { getApi } from '@/store/state';
import { isPrivacyOn } from './org-flags';

/** Returns the parts of a text that will be replaced, or null if this organisation has pseudonymisation off. */
export async function previewSpans(orgId: string, text: string): Promise<PseudonymSpan[] | null> {
  const answer = await getApi()?.previewPrivacy(orgId, text);
  return answer?.enabled ? spansFromParts(text, answer.parts) : null;
}

/** Updates which parts of a sent text are marked as replaced, for example after a term was added from it. */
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
 * Remembers which parts of a text were marked as replaced when it was sent. Excluded values had no visible mark, so
 * they are left out.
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
