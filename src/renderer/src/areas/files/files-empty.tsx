/*
 * Picks one of four messages for an empty list, testing the causes in a fixed order: search text,
 * legacy tab, other filters, and finally no files at all.
 */
import { translate } from '@/lib/texts/translate';
import { AreaEmptyState } from '@/ui/area/area-states';
import type { FileFilters } from './use-file-filters';

/** Explains why no files are listed, and offers to reset the search or the filters. */
export function FilesEmpty({ filters }: { filters: FileFilters }) {
  const { query, isLegacy, isFiltered } = filters;
  const reset = { label: translate('files.reset'), onClick: filters.reset };
  if (query.q) {
    return (
      <AreaEmptyState
        title={translate('empty.nohit')}
        text={translate('arf.nohit', { q: query.q })}
        primary={{ label: translate('ar.searchClear'), onClick: () => filters.setSearch('') }}
        secondary={isFiltered ? reset : undefined}
      />
    );
  }
  // Has to come before the test for filters, because the legacy tab itself counts as one: its tab
  // isn't 'all', so `isFiltered` is true here too.
  if (isLegacy) {
    return (
      <AreaEmptyState
        title={translate('empty.files.legacy.title')}
        text={translate('files.legacyEmptyHint')}
      />
    );
  }
  if (isFiltered) {
    return (
      <AreaEmptyState title={translate('empty.nohit')} text={translate('arf.filterEmpty')} primary={reset} />
    );
  }
  return <AreaEmptyState title={translate('empty.files.title')} text={translate('arf.empty')} />;
}
