/*
 * Lists the pseudonyms of an organisation and lets people with `canAdmin` edit, exclude or remove
 * them. The typed text filters the cached keys locally, and a lookup on the service can add one
 * entry that isn't among them. Values that match an excluded term are hidden in both cases. After
 * an edit or a removal, the cached keys are loaded again and the lookup result is adjusted, so
 * that both sources of rows stay in step.
 */
import { Button } from 'bolm-ui/button';
import { normalizeTerm } from 'bolm-ui/privacy/excluded-terms';
import { usePseudonymKeys } from 'bolm-ui/privacy/key-cache';
import { SearchField } from 'bolm-ui/search-field';
import { showToast } from 'bolm-ui/toast';
import { useCallback, useEffect, useMemo, useState } from 'react';
import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { ensurePseudonymKeys } from '@/privacy/term-lists';
import { getApi } from '@/store/state';
import { SettingsCard, SettingsEmpty } from '@/ui/settings-rows';
import { useRequest } from '@/ui/use-request';
import { LoadingRows } from '../loading-rows';
import { termMatcher } from '../terms/term-matcher';
import type { PseudoExceptions } from '../terms/use-exceptions';
import { WordList } from '../word-list';
import { PseudonymEditDialog } from './key-dialog';
import { KeyRow } from './key-row';
import { exceptionKindOf, type keyPatch, matchesPseudoFilter } from './key-rules';
import { useKeyLookup } from './use-key-lookup';

/** With more pseudonyms than this, the list has a search field. */
const FEW = 8;
const SEARCH_MAX = 120;

interface PseudoKeysListProps {
  orgId: string;
  canAdmin: boolean;
  exceptions: PseudoExceptions;
}

export function PseudoKeysList({ orgId, canAdmin, exceptions }: PseudoKeysListProps) {
  const keys = usePseudonymKeys<PseudonymKey>(orgId);
  const [typed, setTyped] = useState('');
  const lookup = useKeyLookup(orgId);
  const [editing, setEditing] = useState<PseudonymKey | null>(null);
  const { busy, run } = useRequest<string>('privacy.removeFailed');
  const [error, setError] = useState<unknown>();
  // The awaited result is itself stored as the error. `LoadingRows` shows placeholders while it is
  // undefined, so clearing it first brings them back during a retry.
  const load = useCallback(async () => {
    setError(undefined);
    setError(await ensurePseudonymKeys(orgId, true));
  }, [orgId]);
  useEffect(() => void load(), [load]);
  const { items, exclude } = exceptions;
  // While `items` is null, the matcher is built from an empty list.
  const isExcluded = useMemo(() => termMatcher((items ?? []).map(({ term }) => term)), [items]);
  if (!keys) return <LoadingRows count={1} error={error} onRetry={() => void load()} />;

  const search = typed.trim();
  const visible = keys.filter(({ value }) => !isExcluded(value));
  const listed = visible.filter((key) => matchesPseudoFilter(key, search));
  const found = lookup.found === 'none' ? null : lookup.found;
  // An excluded value gets a note instead of a row, so the person learns why it isn't listed.
  const foundExcluded = found !== null && (found.excluded === true || isExcluded(found.value));
  // Compares ids so that an entry doesn't appear twice. If ids 1 and 2 are listed, finding 7 gives
  // the rows 7, 1, 2, while finding 2 adds nothing.
  const isExtra = found && !foundExcluded && !listed.some(({ id }) => id === found.id);
  const shown = isExtra ? [found, ...listed] : listed;
  // Compares whole values, not parts. With "Main Street 5" listed, typing "Main" still offers the
  // search of the organisation, but the full value hides the button.
  const isKnown = visible.some(({ value }) => normalizeTerm(value) === normalizeTerm(search));

  const find = () => {
    // The Enter key gets here without the button, so the conditions are checked again.
    if (canAdmin && search && !lookup.busy) void lookup.search(search);
  };
  const stopReplacing = ({ id, value, entity_type }: PseudonymKey) => {
    // Null rather than `none`, because `none` would show the note that the search found nothing.
    if (found?.id === id) lookup.set(null);
    void exclude(value, exceptionKindOf(entity_type));
  };
  const remove = ({ id, value: term }: PseudonymKey) =>
    run(id, async () => {
      // If this fails, the steps below are skipped, so the row stays and no success message
      // appears.
      await getApi()!.deletePseudoKey(orgId, id);
      // The value no longer has a pseudonym, so `none` is now the right answer to the search.
      if (found?.id === id) lookup.set('none');
      await ensurePseudonymKeys(orgId, true);
      showToast({ title: translate('privacy.keyRemoved', { term }) });
    });
  const save = async ({ id, value }: PseudonymKey, patch: ReturnType<typeof keyPatch>) => {
    await getApi()!.updatePseudoKey(orgId, id, patch);
    await ensurePseudonymKeys(orgId, true);
    // A patch can change the kind and the placeholder but not the value, so the value still finds
    // the entry. Without this, an extra row would keep its old placeholder.
    if (found) await lookup.refresh(found.id === id ? value : found.value);
  };

  // Several notes can apply at once: an administrator with an empty list and no search text sees
  // both the search hint and the note about the empty list. The note for no match waits until
  // there is no lookup result, which has its own note or row.
  const notes = [
    canAdmin && lookup.found === 'none' && translate('privacy.keysSearchNone'),
    foundExcluded && translate('privacy.keysSearchExcluded', { term: found.value }),
    canAdmin && !search && visible.length === 0 && translate('privacy.keysSearchHint'),
    !search && visible.length === 0 && translate('privacy.keysEmpty'),
    search &&
      visible.length > 0 &&
      shown.length === 0 &&
      lookup.found === null &&
      translate(canAdmin ? 'privacy.keysNoMatchAdmin' : 'privacy.keysNoMatch'),
  ].filter(Boolean);
  return (
    <>
      {(canAdmin || visible.length > FEW) && (
        <div className="privacy-search">
          <SearchField
            value={typed}
            maxLength={SEARCH_MAX}
            placeholder={translate('privacy.keysFind')}
            onChange={(next) => {
              setTyped(next);
              // A result belongs to the text that was searched. Setting null also discards the
              // response to a search that is still running.
              lookup.set(null);
            }}
            onKeyDown={(event) => {
              if (event.key === 'Enter') find();
            }}
          />
          {canAdmin && search && !isKnown && lookup.found === null && (
            <Button size="sm" loading={lookup.busy} onClick={find}>
              {translate('privacy.keysFindOrg')}
            </Button>
          )}
        </div>
      )}
      <SettingsCard>
        {notes.map((note) => (
          <SettingsEmpty key={String(note)}>{note}</SettingsEmpty>
        ))}
        {shown.length > 0 && (
          <WordList>
            {shown.map((key) => (
              <KeyRow
                key={key.id}
                entry={key}
                canAdmin={canAdmin}
                busy={busy !== null}
                onEdit={() => setEditing(key)}
                onStop={() => stopReplacing(key)}
                onRemove={() => void remove(key)}
              />
            ))}
          </WordList>
        )}
      </SettingsCard>
      {editing && (
        <PseudonymEditDialog
          entry={editing}
          onClose={() => setEditing(null)}
          onSave={(patch) => save(editing, patch)}
        />
      )}
    </>
  );
}
