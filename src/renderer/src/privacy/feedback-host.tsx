/*
 * Turns the pending request from feedback-request into at most one dialog, chosen by its kind, and
 * sends what the person confirms. After a successful response, a dialog updates shared state such
 * as the excluded terms, the sharing flag or the version of the terms, shows a toast and clears
 * the request, which removes the dialog. A request of kind drop is carried out without a dialog.
 * Unmounting the host clears what was cached.
 */
import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { pseudonymKeyCache } from 'bolm-ui/privacy/key-cache';
import { sentPseudonymMemory } from 'bolm-ui/privacy/sent-memory';
import { sentenceAround } from 'bolm-ui/privacy/spans';
import {
  AddTermDialog,
  MissedTermDialog,
  NotPiiDialog,
  termDialogLabels,
} from 'bolm-ui/privacy/term-dialogs';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useSyncExternalStore } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { FeedbackAnswer } from '@/lib/records/pseudonyms';
import { currentLang, translate } from '@/lib/texts/translate';
import { entityTypeLabel } from '@/rich-text/entity-type-label';
import { ENTITY_TYPES } from '@/rules/entity-types';
import { getApi } from '@/store/state';
import { useRequest } from '@/ui/use-request';
import { useWhileMounted } from '@/ui/use-while-mounted';
import { excludeValue, toastExcluded } from './exclude-value';
import {
  type FeedbackRequest,
  onPrivacyFeedback,
  privacyFeedbackRequest,
  showPrivacyFeedback,
} from './feedback-request';
import {
  forgetOrgFlags,
  isPrivacyOn,
  loadFeedbackShare,
  setFeedbackShare,
  useFeedbackShare,
} from './org-flags';
import { sendNotPii } from './send-not-pii';
import { previewSentPseudonyms } from './sent-marks';
import { forgetPseudoTerms } from './term-lists';
import './texts';

type RequestOf<Kind> = Extract<FeedbackRequest, { kind: Kind }>;

/**
 * Clears the request whichever dialog it belongs to. After waiting for a response, the dialogs
 * therefore go through closeOwn.
 */
const close = () => showPrivacyFeedback(null);
const typeOptions = () => ENTITY_TYPES.map((value) => ({ value, label: entityTypeLabel(value) }));

function noteSharing(orgId: string, answer: FeedbackAnswer | undefined): void {
  if (typeof answer?.share_available === 'boolean') setFeedbackShare(orgId, answer.share_available);
}

/** Reloads whether examples may be shared, because it may have changed since the message was rendered. */
function useFreshFeedbackShare(orgId: string): boolean {
  useEffect(() => void loadFeedbackShare(orgId, true), [orgId]);
  // The effect in this hook runs after the forced load above and finds a known value or that
  // running load, so it sends no second request.
  return useFeedbackShare(orgId);
}

function NotPii({ orgId, text, span, others }: RequestOf<'not_pii'>) {
  const shareAvailable = useFreshFeedbackShare(orgId);
  const closeOwn = useWhileMounted(close);
  const { busy, run } = useRequest('privacy.rejectFailed');
  const { original: term, type, start, end } = span;
  // A value that was not found in the text has the range 0 to 0. Then no sentence is shown and no
  // position is sent.
  const placed = end > start;

  const send = async (ticked: boolean) => {
    const share = ticked && shareAvailable;
    // The text is added only for a shared example with a known place; otherwise it stays out of
    // the report.
    const answer = await sendNotPii(orgId, {
      term,
      type,
      share,
      ...(share && placed && { text, start, end }),
    });
    noteSharing(orgId, answer);
    // Set only after the report has succeeded, so unlike in excludeValue, a failure leaves nothing
    // to undo.
    excludedTermSet.add(orgId, term);
    // After a lost response, sendNotPii returns stored as false if the exception is in the list.
    // The toast then doesn't claim that the example was shared. A missing field counts as stored.
    const shared = share && answer?.stored !== false;
    const title = translate(shared ? 'privacy.rejectDoneShared' : 'privacy.rejectDone', { term });
    toastExcluded(orgId, title, answer?.exception);
    closeOwn();
  };
  return (
    <NotPiiDialog
      open
      term={term}
      sentence={placed ? sentenceAround(text, span, others) : undefined}
      shareAvailable={shareAvailable}
      busy={busy !== null}
      labels={termDialogLabels[currentLang()]}
      onCancel={close}
      onConfirm={(share) => void run('send', () => send(share))}
    />
  );
}

function AddTerm({ orgId, term, sentText }: RequestOf<'add'>) {
  const closeOwn = useWhileMounted(close);
  const { busy, run } = useRequest('privacy.addFailed');
  const add = async (type: string) => {
    let exists = false;
    try {
      await getApi()!.createPrivacyEntity(orgId, term, type);
    } catch (failure) {
      // 409 means that the entry already exists. The steps below still run, as the term may be
      // excluded here and the marks may be old.
      if (toApiError(failure).status !== 409) throw failure;
      exists = true;
    }
    forgetPseudoTerms(orgId, [term]);
    if (sentText) void previewSentPseudonyms(orgId, sentText);
    const done = exists ? 'privacy.addExists' : 'privacy.addDone';
    showToast({ title: translate((await isPrivacyOn(orgId)) ? done : 'privacy.addOff', { term }) });
    closeOwn();
  };
  return (
    <AddTermDialog
      open
      term={term}
      types={typeOptions()}
      busy={busy !== null}
      labels={termDialogLabels[currentLang()]}
      onCancel={close}
      onConfirm={(type) => void run('add', () => add(type))}
    />
  );
}

function MissedTerm({ orgId, text, term, at }: RequestOf<'missed'>) {
  const shareAvailable = useFreshFeedbackShare(orgId);
  const closeOwn = useWhileMounted(close);
  const { busy, run } = useRequest('privacy.rejectFailed');
  const report = async (type: string) => {
    const place = at && { text, ...at };
    const answer = await getApi()!.sendPseudoFeedback(orgId, {
      kind: 'missed',
      term,
      type,
      share: true,
      ...place,
    });
    noteSharing(orgId, answer);
    if (answer?.share_blocked === 'org_disabled') {
      showToast({ title: translate('privacy.shareOrgOff'), tone: 'error' });
    } else showToast({ title: translate('privacy.missedDone') });
    closeOwn();
  };
  // The report has share set to true in every case, so the dialog opens only once sharing is known
  // to be allowed.
  return (
    <MissedTermDialog
      open={shareAvailable}
      term={term}
      sentence={at ? sentenceAround(text, at) : undefined}
      types={typeOptions()}
      busy={busy !== null}
      labels={termDialogLabels[currentLang()]}
      onCancel={close}
      onConfirm={(type) => void run('report', () => report(type))}
    />
  );
}

/** Deletes all that was loaded for one person, so that the next one who signs in doesn't see it. */
function forgetPerson(): void {
  close();
  excludedTermSet.clear();
  pseudonymKeyCache.clear();
  sentPseudonymMemory.clear();
  forgetOrgFlags();
}

/**
 * Shows the dialogs in which a person corrects the detection of personal details, and sends the corrections. Mounted
 * once.
 */
export function PrivacyFeedbackHost() {
  const request = useSyncExternalStore(onPrivacyFeedback, privacyFeedbackRequest);
  // forgetPerson is returned as the cleanup, so it runs on unmount, not on mount.
  useEffect(() => forgetPerson, []);
  useEffect(() => {
    if (request?.kind !== 'drop') return;
    // Cleared before the work starts, so that a new mount doesn't exclude the value a second time.
    // The request in this closure stays usable.
    close();
    void excludeValue(request.orgId, request.span.original, request.span.type);
  }, [request]);
  // With the value as key, a request for another value gets a new component instead of the state
  // of the last one.
  if (request?.kind === 'not_pii') return <NotPii key={request.span.original} {...request} />;
  if (request?.kind === 'add') return <AddTerm key={request.term} {...request} />;
  if (request?.kind === 'missed') return <MissedTerm key={request.term} {...request} />;
  return null;
}
