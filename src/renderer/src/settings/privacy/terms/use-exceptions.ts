import { excludedTermSet, normalizeTerm } from 'bolm-ui/privacy/excluded-terms';
import { showToast } from 'bolm-ui/toast';
import { useRef, useState, useSyncExternalStore } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { PseudoException } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { isPrivacyOn } from '@/privacy/org-flags';
import { sendNotPii } from '@/privacy/send-not-pii';
import {
  ensurePseudonymKeys,
  forgetPseudoTerms,
  onPseudoTermsChanged,
  pseudoTermsVersion,
  recheckMarksAfterFailure,
} from '@/privacy/term-lists';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import { toastFailure } from '@/ui/use-request';

type Items = readonly PseudoException[];

const PENDING = 'pending:';
/** Returns whether an entry is shown although the service hasn't confirmed it yet. */
export const isPending = ({ id }: PseudoException): boolean => id.startsWith(PENDING);

const isSame = (a: string, b: string): boolean => normalizeTerm(a) === normalizeTerm(b);
/** Puts an entry first and removes other entries for the same term. */
const onTop = (item: PseudoException) => (items: Items) => [
  item,
  ...items.filter((each) => !isSame(each.term, item.term)),
];

/** Manages the values that an organisation never replaces. Changes show immediately, and are undone if they fail. */
export function usePseudoExceptions(orgId: string) {
  const [items, setShown] = useState<Items | null>(null);
  const [error, setError] = useState<unknown>();
  const latest = useRef<Items | null>(null);
  const changes = useRef(0);
  // Reloads after changes in other views, which exclude values, include them again or add them as terms.
  const version = useSyncExternalStore(onPseudoTermsChanged, pseudoTermsVersion);

  const show = (next: Items | null) => {
    latest.current = next;
    setShown(next);
  };
  /** Changes nothing while the list is unknown, because a single entry would look like the whole list. */
  const setItems = (change: (items: Items) => Items) => show(latest.current && change(latest.current));

  const { load } = useLoad(`${orgId} ${version}`, async (isLatest): Promise<void> => {
    const before = changes.current;
    setError(undefined);
    try {
      const loaded = (await getApi()?.listPseudoExceptions(orgId)) ?? [];
      if (!isLatest()) return;
      // The response may lack a change that was made during the request.
      if (before !== changes.current) return load();
      show(loaded);
    } catch (failure) {
      if (!isLatest()) return;
      // An older service has no such list, and therefore no entries.
      if (toApiError(failure).isMissing) show([]);
      else setError(failure);
    }
  });

  const exclude = async (term: string, kind: string | null, silent = false): Promise<void> => {
    const pending: PseudoException = { id: PENDING + normalizeTerm(term), term, label: kind };
    const older = (latest.current ?? []).filter((each) => isSame(each.term, term));
    const before = excludedTermSet.has(orgId, term);
    changes.current += 1;
    setItems(onTop(pending));
    excludedTermSet.add(orgId, term);
    try {
      const answer = await sendNotPii(orgId, {
        term,
        ...(kind && { type: kind }),
        share: false,
      });
      changes.current += 1;
      const stored = answer?.exception;
      if (stored) setItems(onTop(stored));
      forgetPseudoTerms(orgId);
      void ensurePseudonymKeys(orgId, true);
      if (silent) return;
      showToast({
        title: translate('privacy.keyExcluded', { term }),
        description: translate('privacy.keyExcludedHint'),
        action: {
          label: translate('privacy.undo'),
          onClick: () => {
            const listed = latest.current?.find((each) => !isPending(each) && isSame(each.term, term));
            const entry = latest.current ? listed : stored;
            if (entry) void include(entry, true);
          },
        },
      });
    } catch (failure) {
      changes.current += 1;
      setItems((now) => now.flatMap((each) => (each === pending ? older : [each])));
      if (!before) excludedTermSet.remove(orgId, term);
      recheckMarksAfterFailure(orgId, failure);
      toastFailure('privacy.rejectFailed', failure);
    }
  };

  const include = async (item: PseudoException, silent = false): Promise<void> => {
    const { id, term, label } = item;
    const take = () => setItems((now) => now.filter((each) => each.id !== id));
    changes.current += 1;
    take();
    excludedTermSet.remove(orgId, term);
    try {
      await getApi()!.deletePseudoException(orgId, id);
      changes.current += 1;
      // A list loaded in the meantime may still contain the entry.
      take();
      forgetPseudoTerms(orgId);
      void ensurePseudonymKeys(orgId, true);
      if (silent) return;
      const isOn = await isPrivacyOn(orgId);
      showToast({
        title: translate(isOn ? 'privacy.exceptionRemoved' : 'privacy.exceptionGone', { term }),
        action: { label: translate('privacy.undo'), onClick: () => void exclude(term, label, true) },
      });
    } catch (failure) {
      changes.current += 1;
      setItems((now) => (now.some((each) => each.id === id) ? now : [item, ...now]));
      excludedTermSet.add(orgId, term);
      toastFailure('privacy.removeFailed', failure);
    }
  };

  return { items, error, load, setItems, exclude, include };
}

export type PseudoExceptions = ReturnType<typeof usePseudoExceptions>;
