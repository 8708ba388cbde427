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
  lookAfterLostAnswer,
  onPseudoTermsChanged,
  pseudoTermsVersion,
} from '@/privacy/term-lists';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import { toastFailure } from '@/ui/use-request';

type Items = readonly PseudoException[];

const PENDING = 'pending:';
/** Shown before the service has answered. */
export const isPending = ({ id }: PseudoException): boolean => id.startsWith(PENDING);

const isSame = (a: string, b: string): boolean => normalizeTerm(a) === normalizeTerm(b);
/** Puts an entry first, in the place of others for the same term. */
const onTop = (item: PseudoException) => (items: Items) => [
  item,
  ...items.filter((each) => !isSame(each.term, item.term)),
];

/** The values that an organisation keeps as they are. Changes show at once and are taken back when they fail. */
export function usePseudoExceptions(orgId: string) {
  const [items, setShown] = useState<Items | null>(null);
  const [error, setError] = useState<unknown>();
  const latest = useRef<Items | null>(null);
  const changes = useRef(0);
  // Own terms leave this list, and other places put values on it or take them off.
  const version = useSyncExternalStore(onPseudoTermsChanged, pseudoTermsVersion);

  const show = (next: Items | null) => {
    latest.current = next;
    setShown(next);
  };
  /** What isn't known stays unknown: one entry alone would look like the whole list. */
  const setItems = (change: (items: Items) => Items) => show(latest.current && change(latest.current));

  const { load } = useLoad(`${orgId} ${version}`, async (isLatest): Promise<void> => {
    const before = changes.current;
    setError(undefined);
    try {
      const loaded = (await getApi()?.listPseudoExceptions(orgId)) ?? [];
      if (!isLatest()) return;
      // What changed meanwhile may be missing in this answer.
      if (before !== changes.current) return load();
      show(loaded);
    } catch (failure) {
      if (!isLatest()) return;
      // An older service has no such list, and so no entries.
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
      lookAfterLostAnswer(orgId, failure);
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
      // A list loaded meanwhile may have held it still.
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
