import { translate } from '@/lib/texts/translate';
import { SEARCH_SCOPES, type SearchResults, type SearchScope, searchGroupLabel } from './search-groups';

interface SearchTabsProps {
  scope: SearchScope;
  query: string;
  results: SearchResults;
  moreFiles: boolean;
  /** Whether some results are still loading. In the meantime, tabs without results show no count. */
  loading: boolean;
  onPick: (scope: SearchScope) => void;
}

export const SearchTabs = ({ scope, query, results, moreFiles, loading, onPick }: SearchTabsProps) => (
  <div role="tablist" className="pal-tabs" aria-label={translate('ars.scopes')}>
    {SEARCH_SCOPES.map((each) => (
      <button
        key={each}
        type="button"
        role="tab"
        // The focus stays in the field; the Tab key changes the scope.
        tabIndex={-1}
        aria-selected={each === scope}
        onClick={() => onPick(each)}
      >
        {searchGroupLabel(each)}
        {query && each !== 'all' && (
          // Hidden instead of removed, so that the tabs don't move with every typed letter.
          <small style={{ visibility: loading && !results[each]?.length ? 'hidden' : undefined }}>
            {results[each]?.length ?? 0}
            {each === 'files' && moreFiles && '+'}
          </small>
        )}
      </button>
    ))}
  </div>
);
