import { translate } from '@/lib/texts/translate';
import { SEARCH_SCOPES, type SearchResults, type SearchScope, searchGroupLabel } from './search-groups';

interface SearchTabsProps {
  scope: SearchScope;
  query: string;
  results: SearchResults;
  moreFiles: boolean;
  /** What has no hits yet may still get some. */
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
          // It keeps its room: a tab mustn't move with every letter.
          <small style={{ visibility: loading && !results[each]?.length ? 'hidden' : undefined }}>
            {results[each]?.length ?? 0}
            {each === 'files' && moreFiles && '+'}
          </small>
        )}
      </button>
    ))}
  </div>
);
