import { Kbd } from 'bolm-ui/kbd';
import { translate } from '@/lib/texts/translate';
import { NearRows } from '@/ui/area/near-rows';
import { HighlightedText } from './highlighted-text';
import { type SearchGroup, type SearchResult, type SearchSection, searchGroupLabel } from './search-groups';

const ROW_PX = 36;

export const searchRowId = (result: SearchResult) => `pal-${result.id}`;

interface RowProps {
  result: SearchResult;
  query: string;
  selected: boolean;
  onPoint: () => void;
  onPress: (byMouse: boolean) => void;
}

const Row = ({ result, query, selected, onPoint, onPress }: RowProps) => (
  // biome-ignore lint/a11y/useKeyWithClickEvents: the field has the focus and handles every key
  // biome-ignore lint/a11y/useFocusableInteractive: the search field keeps the focus
  <div
    role="option"
    id={searchRowId(result)}
    className="pal-row"
    aria-selected={selected}
    // The browser also sends this event when a row moves under a resting mouse.
    onPointerMove={({ movementX, movementY }) => (movementX || movementY) && onPoint()}
    onClick={({ nativeEvent }) => onPress((nativeEvent as PointerEvent).pointerType === 'mouse')}
  >
    <span className="pal-lead">{result.lead}</span>
    <span className="pal-words">
      <span>
        <HighlightedText text={result.title} query={query} />
      </span>
      {result.sub && <small>{result.sub}</small>}
    </span>
    {result.end && <span className="pal-end">{result.end}</span>}
    <Kbd>↵</Kbd>
  </div>
);

interface SectionProps {
  section: SearchSection;
  query: string;
  selected: SearchResult | undefined;
  onPoint: (result: SearchResult) => void;
  onPress: (result: SearchResult, byMouse: boolean) => void;
  onMore: (group: SearchGroup) => void;
}

export function SearchSectionRows({ section, query, selected, onPoint, onPress, onMore }: SectionProps) {
  const { group, total, shown, more } = section;
  const counted = query && group !== 'jump' && group !== 'actions';
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of options, not of form fields
    <div role="group" aria-label={searchGroupLabel(group)} className="pal-section">
      <div className="pal-head" role="presentation">
        <span>
          {searchGroupLabel(group)} {counted && <small>{total}</small>}
        </span>
        {more > 0 && (
          // Has the role `option`, because a list box can't contain buttons. The Tab key shows the same results.
          <button
            type="button"
            role="option"
            aria-selected={false}
            tabIndex={-1}
            onClick={() => onMore(group)}
          >
            {translate('ars.moreN', { n: more })}
          </button>
        )}
      </div>
      <NearRows items={shown} height={ROW_PX} neededId={selected?.id}>
        {(near) =>
          near.map((result) => (
            <Row
              key={result.id}
              result={result}
              query={query}
              selected={result === selected}
              onPoint={() => onPoint(result)}
              onPress={(byMouse) => onPress(result, byMouse)}
            />
          ))
        }
      </NearRows>
    </div>
  );
}
