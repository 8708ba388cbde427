/*
 * Shows the terms an organisation has excluded from pseudonymisation, and lets people edit them or
 * include them again. The list itself belongs to the `exceptions` object from the caller, while
 * this component only remembers which entry is open in the dialog. A save goes to the service
 * first, then updates the local word lists if the wording changed, and finally replaces the row.
 * Entries that are still pending get an empty spacer instead of a menu, so they can't be edited
 * before they are settled.
 */
import { StatusChip } from 'bolm-ui/badge';
import { MenuItem } from 'bolm-ui/menu';
import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { useState } from 'react';
import type { PseudoException } from '@/lib/records/pseudonyms';
import { hasText, translate } from '@/lib/texts/translate';
import { ensurePseudonymKeys, forgetPseudoTerms } from '@/privacy/term-lists';
import { getApi } from '@/store/state';
import { SettingsCard, SettingsEmpty, SettingsLine, SettingsRowMenu } from '@/ui/settings-rows';
import { LoadingRows } from '../loading-rows';
import { WordList } from '../word-list';
import { PseudoExceptionDialog } from './exception-dialog';
import { isPending, type PseudoExceptions } from './use-exceptions';

/**
 * The kind comes from the data and may be null or have no text. The key is checked first, so such
 * a kind gives an empty subline instead of a failed lookup.
 */
function kindLabel(kind: string | null): string {
  const key = `privacy.exceptionKind.${kind}`;
  return hasText(key) ? translate(key) : '';
}

interface PseudoExceptionsListProps {
  orgId: string;
  exceptions: PseudoExceptions;
}

export function PseudoExceptionsList({ orgId, exceptions }: PseudoExceptionsListProps) {
  const { items, error, load, setItems, include } = exceptions;
  const [open, setOpen] = useState<PseudoException | null>(null);
  // Covers both loading and a failed load, since `error` is passed along with the retry. Hooks
  // have to stay above this return, because React needs them in the same order on each render.
  if (!items) return <LoadingRows count={1} error={error} onRetry={() => void load()} />;

  const save = async (item: PseudoException, patch: Partial<PseudoException>) => {
    // If the service refuses, this throws before anything local has changed, and the rejection
    // goes back to the dialog through `onSave`.
    const changed = await getApi()!.updatePseudoException(orgId, item.id, patch);
    // The patch has a term only if the wording changed. A new label alone leaves the word lists as
    // they are.
    if (patch.term) {
      forgetPseudoTerms(orgId, [item.term]);
      // Prefers the wording that the service returned over the typed one, in case the two differ.
      excludedTermSet.add(orgId, changed?.term ?? patch.term);
      // Not awaited, so the row is updated without waiting for the keys.
      void ensurePseudonymKeys(orgId, true);
    }
    // Later spreads win: the service's fields override the patch, and the patch overrides the old
    // entry. An empty answer spreads to nothing, so the patch still shows.
    setItems((now) => now.map((each) => (each.id === item.id ? { ...each, ...patch, ...changed } : each)));
  };
  return (
    <SettingsCard>
      {items.length === 0 && <SettingsEmpty>{translate('privacy.exceptionsEmpty')}</SettingsEmpty>}
      {items.length > 0 && (
        <WordList>
          {items.map((item) => (
            <SettingsLine
              key={item.id}
              title={item.term}
              sub={kindLabel(item.label)}
              end={
                <>
                  <StatusChip>{translate('privacy.exceptionNoKey')}</StatusChip>
                  {isPending(item) ? (
                    <span className="privacy-no-menu" />
                  ) : (
                    <SettingsRowMenu label={translate('privacy.rowMenu', { term: item.term })}>
                      <MenuItem icon="edit" onSelect={() => setOpen(item)}>
                        {translate('privacy.menuEdit')}
                      </MenuItem>
                      <MenuItem icon="refresh" onSelect={() => void include(item)}>
                        {translate('privacy.exceptionInclude')}
                      </MenuItem>
                    </SettingsRowMenu>
                  )}
                </>
              }
            />
          ))}
        </WordList>
      )}
      {open && (
        <PseudoExceptionDialog
          item={open}
          onClose={() => setOpen(null)}
          onSave={(patch) => save(open, patch)}
        />
      )}
    </SettingsCard>
  );
}
