/*
 * Holds the one correction that is waiting to be handled, in a variable shared by the whole page.
 * The report functions build a request, look up positions where they get a whole text, and store
 * it through showPrivacyFeedback, which notifies the subscribed PrivacyFeedbackHost. A new request
 * replaces the last one, and null clears it.
 */
import { Listeners } from 'bolm-ui/listeners';
import { cleanTerm, locateSpans, locateTerm, type PseudonymSpan } from 'bolm-ui/privacy/spans';
import type { PseudonymTerm } from 'bolm-ui/privacy/split-terms';

/** A person's correction to the detection of personal details. */
export type FeedbackRequest =
  | { kind: 'not_pii'; orgId: string; text: string; span: PseudonymSpan; others: readonly PseudonymSpan[] }
  | { kind: 'drop'; orgId: string; span: PseudonymSpan }
  | { kind: 'missed'; orgId: string; text: string; term: string; at: { start: number; end: number } | null }
  | { kind: 'add'; orgId: string; term: string; sentText: string | null };

let request: FeedbackRequest | null = null;
const listeners = new Listeners('privacy feedback');

export const privacyFeedbackRequest = () => request;
export const onPrivacyFeedback = listeners.subscribe;

export function showPrivacyFeedback(next: FeedbackRequest | null): void {
  // Must come before notify, because subscribers then read the value through
  // privacyFeedbackRequest.
  request = next;
  listeners.notify();
}

/** Excludes a detected value from the detection, without a dialog. Used while the person is writing the text. */
export const reportDropTerm = (orgId: string, span: PseudonymSpan) =>
  showPrivacyFeedback({ kind: 'drop', orgId, span });

/** Opens the dialog that rejects a detected value in a message. */
export function reportNotPiiSpan(
  orgId: string,
  text: string,
  rejected: PseudonymTerm,
  terms: readonly PseudonymTerm[],
): void {
  const placed = locateSpans(text, terms);
  // If the value was located several times, the first entry is used, and its further occurrences
  // are left out of the others too.
  const span = placed.find(({ original }) => original === rejected.original);
  showPrivacyFeedback({
    kind: 'not_pii',
    orgId,
    text,
    span: span ?? { ...rejected, start: 0, end: 0 },
    others: placed.filter(({ original }) => original !== rejected.original),
  });
}

/**
 * A term selected across a line break gets a single space there, while its place is searched with
 * the selection unchanged.
 */
export const reportMissedTerm = (orgId: string, text: string, selected: string) =>
  showPrivacyFeedback({
    kind: 'missed',
    orgId,
    text,
    term: selected.replace(/\s+/g, ' ').trim(),
    at: locateTerm(text, selected),
  });

/**
 * Without a sent text, AddTerm has no message to mark again.
 */
export const reportAddTerm = (orgId: string, term: string, sentText: string | null = null) =>
  showPrivacyFeedback({ kind: 'add', orgId, term: cleanTerm(term), sentText });
