import { normalizeTerm, useExcludedTerms } from 'bolm-ui/privacy/excluded-terms';
import { usePseudonymKeys } from 'bolm-ui/privacy/key-cache';
import { useSentPseudonyms } from 'bolm-ui/privacy/sent-memory';
import type { PseudonymTerm } from 'bolm-ui/privacy/split-terms';
import { type RefObject, useEffect, useMemo } from 'react';
import type { Message } from '@/lib/records/messages';
import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { reportNotPiiSpan } from '@/privacy/feedback-request';
import { ensurePseudonymKeys, syncPseudoExceptions } from '@/privacy/term-lists';
import type { PseudoOptions } from '@/rich-text/markdown-context';
import { useStore } from '@/store/state';
import { useSeenWhileFocused } from './use-seen';

/** Pseudonyms aren't loaded again within this time, because all rows of a list request them at once. */
const KEYS_AGE_MS = 3000;

/** Returns the details that were hidden from the AI, for the person's own messages and for agents' answers. */
export function useMessageMarks(
  message: Message,
  isOwn: boolean,
  row: RefObject<HTMLElement | null>,
): PseudoOptions | undefined {
  const { content, meta, author } = message;
  const contextOrg = useStore((state) => state.contextOrgId);
  const orgId = isOwn || author.type === 'agent' ? contextOrg : null;
  // Pseudonyms are requested only if the service has set `pseudo`, which means that it has hidden details. For messages
  // sent from this page, they are in `sent` without a request.
  const keysOrg = meta?.pseudo ? orgId : null;
  const sent = useSentPseudonyms(orgId, content);
  const keys = usePseudonymKeys<PseudonymKey>(keysOrg);
  const excluded = useExcludedTerms(orgId);
  useEffect(() => {
    if (!keysOrg) return;
    void ensurePseudonymKeys(keysOrg, false, KEYS_AGE_MS);
    void syncPseudoExceptions(keysOrg);
  }, [keysOrg]);

  const terms = useMemo(() => {
    const byText = new Map<string, PseudonymTerm>();
    for (const { value, placeholder, entity_type: type } of keys ?? [])
      if (content.includes(value)) byText.set(value, { original: value, placeholder, type });
    for (const { original, placeholder, type } of sent) byText.set(original, { original, placeholder, type });
    return [...byText.values()].filter(({ original }) => !excluded.has(normalizeTerm(original)));
  }, [keys, content, sent, excluded]);

  const marked = terms.length > 0;
  const seen = useSeenWhileFocused(row, marked);
  return useMemo(() => {
    if (!orgId || !marked) return undefined;
    return {
      terms,
      animate: seen,
      replay: Number(seen),
      onReject: (term) => reportNotPiiSpan(orgId, content, term, terms),
    };
  }, [orgId, marked, terms, seen, content]);
}
