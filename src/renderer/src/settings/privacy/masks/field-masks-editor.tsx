/*
 * Lists the modules of an organisation as cards and connects them to the shared save bar. The
 * masks, their unsaved changes and the errors live in `useFieldMasks`, while this component keeps
 * only the search text and which cards are open. Each card reports a complete new set for its
 * module, which stays an unsaved edit until the save bar calls `save`. Modules that are neither in
 * use nor masked or edited move into a disclosure below the others.
 */
import { Disclosure } from 'bolm-ui/disclosure';
import { Notice } from 'bolm-ui/notice';
import { SearchField } from 'bolm-ui/search-field';
import { useState } from 'react';
import type { FieldMaskModule } from '@/lib/records/field-masks';
import { translate } from '@/lib/texts/translate';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { SectionEmpty, SectionError } from '@/ui/section-states';
import { SectionSkeleton } from '@/ui/skeletons';
import { FieldMaskModuleCard } from './field-mask-card';
import { ModeChip } from './field-mask-row';
import {
  FIELD_MASK_MODES,
  fieldMaskCount,
  fieldMatches,
  maskFieldRows,
  NO_MASKS,
  protectedTotalText,
} from './masks';
import { useFieldMasks } from './use-field-masks';
import './texts';
import './masks.css';

/** Edits, field by field, what agents see of the events that modules deliver. */
export function FieldMasksEditor({ orgId, canAdmin }: { orgId: string; canAdmin: boolean }) {
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set());
  const [query, setQuery] = useState('');
  // A card shows its error only in the open body, so the cards of modules that failed to save are
  // opened.
  const masks = useFieldMasks(orgId, (failed) => setOpen((now) => new Set([...now, ...failed])));
  const { overview, saved } = masks;
  // Both the prop and the loaded overview must allow editing. Until the overview is there, this is
  // false and the save bar counts no changes.
  const canEdit = canAdmin && overview?.can_edit === true;
  // Stays above the early returns, because React needs the same hooks to run on every render.
  useSaveBarSection({
    id: 'fieldMasks',
    label: translate('privacy.masks'),
    count: canEdit ? masks.count : 0,
    save: masks.save,
    discard: masks.discard,
  });

  if (!overview) {
    if (masks.loadError === undefined) return <SectionSkeleton />;
    return (
      <SectionError
        error={masks.loadError}
        title={translate('fm.loadFailed')}
        unavailableTitle={translate('fm.unavailable')}
        onRetry={() => void masks.load()}
      />
    );
  }
  const { modules, placeholder } = overview;
  if (modules.length === 0) {
    return (
      <SectionEmpty icon="lock" title={translate('state.fieldMasksTitle')}>
        {translate('state.fieldMasksHint')}
      </SectionEmpty>
    );
  }

  const search = query.trim().toLowerCase();
  // Looks through the edited masks, so a custom path that was just added can be found before it is
  // saved.
  const found = modules.filter((module) =>
    maskFieldRows(module, masks.masksOf(module)).some((row) => fieldMatches(module, row, search)),
  );
  // Saved masks and unsaved changes both count. When the person removes the last mask of an unused
  // module, its card therefore stays in place until that is saved.
  const isMain = (module: FieldMaskModule) =>
    module.in_use || fieldMaskCount(saved[module.module_name] ?? NO_MASKS) > 0 || masks.changesOf(module) > 0;
  // An empty search matches any row but would still drop a module without rows, so the full list
  // is used then.
  const shown = search ? found : modules;
  const main = shown.filter(isMain);
  const others = shown.filter((module) => !isMain(module));

  const card = (module: FieldMaskModule) => {
    const { module_name: name } = module;
    return (
      <FieldMaskModuleCard
        key={name}
        orgId={orgId}
        module={module}
        masks={masks.masksOf(module)}
        placeholder={placeholder}
        search={search}
        isDirty={masks.changesOf(module) > 0}
        isOpen={search !== '' || open.has(name)}
        canEdit={canEdit}
        error={masks.errors[name]}
        onToggle={() => {
          // A search holds all cards open. Ignoring clicks keeps the set as it was for when the
          // search is cleared.
          if (search) return;
          const next = new Set(open);
          // `delete` returns false if the name was not in the set, which means that the card was
          // closed and has to be opened.
          if (!next.delete(name)) next.add(name);
          setOpen(next);
        }}
        onChange={(next) => masks.setMasks(name, next)}
        onChangeField={(next) => {
          masks.setMasks(name, next);
          masks.clearError(name);
        }}
      />
    );
  };

  return (
    <>
      {!canEdit && <Notice icon="lock">{translate('fm.readOnly')}</Notice>}
      <ul className="mask-legend">
        {FIELD_MASK_MODES.map((mode) => (
          <li key={mode}>
            <ModeChip mode={mode} />
            <span>{translate(`fm.legend.${mode}`)}</span>
          </li>
        ))}
      </ul>
      <SearchField
        value={query}
        onChange={setQuery}
        placeholder={translate('fm.search')}
        clearLabel={translate('cancel')}
      />
      <p className="mask-note">{protectedTotalText(Object.values(saved))}</p>
      {shown.length === 0 && <p className="mask-note">{translate('fm.noMatch', { q: query.trim() })}</p>}
      {main.map(card)}
      {others.length > 0 && !search && main.length > 0 ? (
        <Disclosure
          keep
          className="mask-more"
          label={translate('fm.more', { n: others.length })}
          end={<span className="mask-note">{translate('fm.moreHint')}</span>}
        >
          {others.map(card)}
        </Disclosure>
      ) : (
        others.map(card)
      )}
    </>
  );
}
