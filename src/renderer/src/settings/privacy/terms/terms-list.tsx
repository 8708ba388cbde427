/*
 * Lists an organisation's own terms and lets admins add, edit and remove them. The terms come from
 * the caller's `useCustomTerms`, and after a successful request `change` updates them without
 * waiting for a reload. Requests pass through `sent`, which has the marks checked again on
 * failure, and each success calls `forgetPseudoTerms`. Adding and editing share one dialog that
 * shows failures itself, while removing reports through toasts and offers an undo.
 */
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { SearchField } from 'bolm-ui/search-field';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { forgetPseudoTerms, recheckMarksAfterFailure } from '@/privacy/term-lists';
import { entityTypeLabel } from '@/rich-text/entity-type-label';
import { type EntityType, entityType } from '@/rules/entity-types';
import { getApi } from '@/store/state';
import { AreaEmptyState } from '@/ui/area/area-states';
import { SettingsAddRow, SettingsCard, SettingsLine, SettingsRowMenu } from '@/ui/settings-rows';
import { toastFailure } from '@/ui/use-request';
import { LoadingRows } from '../loading-rows';
import { WordList } from '../word-list';
import { PrivacyTermDialog } from './term-dialog';
import { keyShape } from './term-test';
import type { CustomTerms } from './use-custom-terms';

/** With more terms than this, the list has a search field. */
const FEW = 8;

interface PrivacyTermsListProps {
  orgId: string;
  canAdmin: boolean;
  terms: CustomTerms;
}

export function PrivacyTermsList({
  orgId,
  canAdmin,
  terms: { items: terms, error, load, change },
}: PrivacyTermsListProps) {
  const [filter, setFilter] = useState('');
  // Null means that no dialog is shown, 'new' opens an empty one, and a term opens it for editing.
  const [open, setOpen] = useState<CustomTerm | 'new' | null>(null);
  // Holds a list instead of one id, because several removals can run at the same time. The menu
  // items of these terms are disabled meanwhile.
  const [busyIds, setBusyIds] = useState<readonly string[]>([]);
  // Null terms mean either loading or a failure, and `error` tells the two apart. The hooks above
  // must stay before this return.
  if (!terms) return <LoadingRows count={3} error={error} onRetry={() => void load()} />;

  // A failed request may still have reached the service, as when only the response is lost, so the
  // marks are checked again. The failure is then thrown on, because the dialog and `remove` still
  // have to report it.
  const sent = <T,>(request: Promise<T>): Promise<T> =>
    request.catch((failure) => {
      recheckMarksAfterFailure(orgId, failure);
      throw failure;
    });
  // Serves both the dialog and the undo of a removal. It doesn't catch failures, so each caller
  // decides how to show them.
  const create = async (value: string, type: string) => {
    const added = await sent(getApi()!.createPrivacyEntity(orgId, value, type));
    change((now) => [added, ...now]);
    // The search might hide the new term.
    setFilter('');
    forgetPseudoTerms(orgId, [value]);
  };
  const submit = async (value: string, type: EntityType) => {
    // The check for a missing `open` also narrows the type, so the code below can rely on an
    // existing term.
    if (open === 'new' || !open) return create(value, type);
    // Sends only what changed. If 'Otter' keeps its text and gets another type, the patch holds
    // just `entity_type`.
    const patch = {
      ...(value !== open.entity_value && { entity_value: value }),
      ...(type !== open.entity_type && { entity_type: type }),
    };
    const changed = await sent(getApi()!.updatePrivacyEntity(orgId, open.id, patch));
    // The service's fields win over the patch, and the patch over the old entry, so the row is
    // right even if the answer is empty or partial.
    change((now) => now.map((each) => (each.id === open.id ? { ...each, ...patch, ...changed } : each)));
    forgetPseudoTerms(orgId, [value]);
  };
  const remove = async ({ id, entity_value: term, entity_type: type }: CustomTerm) => {
    setBusyIds((now) => [...now, id]);
    try {
      await sent(getApi()!.deletePrivacyEntity(orgId, id));
      // Runs only after the service has confirmed, so a failed removal leaves the row in place.
      change((now) => now.filter((each) => each.id !== id));
      forgetPseudoTerms(orgId);
      // Keeps the term and type from before the removal, since the row is gone by then. The
      // restored term is a new entry with the id the service gives it, and it appears at the top
      // of the list. If that fails, the toast receives the term, so its text can still be copied.
      const undo = () =>
        create(term, type).catch((failure) => toastFailure('privacy.addFailed', failure, term));
      showToast({
        title: translate('privacy.removed', { term }),
        action: { label: translate('privacy.undo'), onClick: () => void undo() },
      });
    } catch (failure) {
      toastFailure('privacy.removeFailed', failure);
    } finally {
      // Runs after success and failure alike. Without it, a term whose removal failed would keep
      // its menu items disabled.
      setBusyIds((now) => now.filter((each) => each !== id));
    }
  };

  // Ignores the filter when the search field isn't shown, or rows could stay hidden with no way to
  // clear it. With nine terms and the filter 'otter', removing one leaves eight: the field
  // disappears, `wanted` becomes empty and all eight are listed, since every string includes the
  // empty one.
  const wanted = terms.length > FEW ? filter.trim().toLowerCase() : '';
  const shown = terms.filter(({ entity_value }) => entity_value.toLowerCase().includes(wanted));
  return (
    <>
      {terms.length > FEW && (
        <SearchField value={filter} onChange={setFilter} placeholder={translate('privacy.filter')} />
      )}
      <SettingsCard>
        {terms.length === 0 ? (
          <AreaEmptyState
            catSize={64}
            title={translate('state.termsTitle')}
            text={translate(canAdmin ? 'privacy.termsEmpty' : 'state.termsHintRead')}
            primary={
              canAdmin ? { label: translate('privacy.termAdd'), onClick: () => setOpen('new') } : undefined
            }
          />
        ) : (
          <WordList>
            {shown.map((term) => (
              <SettingsLine
                key={term.id}
                title={term.entity_value}
                sub={entityTypeLabel(term.entity_type)}
                end={
                  <>
                    <code className="bw-code">{keyShape(entityType(term.entity_type))}</code>
                    {canAdmin && (
                      <SettingsRowMenu label={translate('privacy.rowMenu', { term: term.entity_value })}>
                        <MenuItem
                          icon="edit"
                          disabled={busyIds.includes(term.id)}
                          onSelect={() => setOpen(term)}
                        >
                          {translate('privacy.menuEdit')}
                        </MenuItem>
                        <MenuSeparator />
                        <MenuItem
                          icon="trash"
                          tone="danger"
                          disabled={busyIds.includes(term.id)}
                          onSelect={() => void remove(term)}
                        >
                          {translate('privacy.menuRemove')}
                        </MenuItem>
                      </SettingsRowMenu>
                    )}
                  </>
                }
              />
            ))}
          </WordList>
        )}
        {canAdmin && terms.length > 0 && (
          <SettingsAddRow onClick={() => setOpen('new')}>{translate('privacy.termAdd')}</SettingsAddRow>
        )}
      </SettingsCard>
      {open && (
        <PrivacyTermDialog
          term={open === 'new' ? null : open}
          terms={terms}
          onClose={() => setOpen(null)}
          onSubmit={submit}
        />
      )}
    </>
  );
}
