/*
 * Shows a chip for each facet of the board filter, with its chosen values, and a reset link while
 * anything is chosen. A click on a chip opens the popover anchored to it. The filter itself
 * belongs to the parent and changes only through `onChange`, while this component keeps just which
 * popover is open and where.
 */
import { useState } from 'react';
import type { BoardCard, BoardState } from '@/lib/records/board';
import { translate } from '@/lib/texts/translate';
import { FilterChip } from '@/ui/area/filter-chip';
import { type BoardFilter, boardFacets, EMPTY_BOARD_FILTER, type FacetName, isFiltering } from './filter';
import { BoardFilterPopover } from './filter-popover';
import type { BoardNames } from './names';

const CHIPS = [
  ['states', 'arb.filter.state'],
  ['agents', 'arb.filter.agent'],
  ['places', 'arb.filter.place'],
] as const;

interface FilterChipsProps {
  filter: BoardFilter;
  /**
   * Takes a function from the current filter to the next one, so that a change builds on the
   * latest filter and not on the one from the last render.
   */
  onChange: (change: (filter: BoardFilter) => BoardFilter) => void;
  /** The cards that match the search. */
  found: BoardCard[];
  shown: number;
  cards: BoardCard[];
  names: BoardNames;
}

export function FilterChips({ filter, onChange, found, shown, cards, names }: FilterChipsProps) {
  // Holds one facet at most, so opening another chip replaces the popover. A second click on the
  // same chip sets null and closes it.
  const [open, setOpen] = useState<{ anchor: HTMLElement; facet: FacetName } | null>(null);

  // Turns a stored value into its label. A place is looked up through a card that lies in it, to
  // pass on that card's full place. If no card has this channel, as can happen with a chosen
  // value, the id alone has to do.
  const nameOf = (facet: FacetName, value: string): string => {
    if (facet === 'states') return translate(`board.col.${value as BoardState}`);
    if (facet === 'agents') return names.agents([value])[0] ?? '…';
    const place = cards.find((card) => card.place.channel_id === value)?.place;
    return names.channelName(place ?? { channel_id: value });
  };
  // Text for a chip: the first value by name and the number of the others. With three agents
  // chosen, `first` is the first one's name and `n` is 2. An empty list gives undefined.
  const chosenText = (facet: FacetName): string | undefined => {
    const [value, ...others] = filter[facet];
    if (!value) return undefined;
    const first = nameOf(facet, value);
    return others.length > 0 ? translate('arb.filter.valueMore', { first, n: others.length }) : first;
  };

  return (
    <>
      {CHIPS.map(([facet, label]) => (
        <FilterChip
          key={facet}
          label={translate(label)}
          value={chosenText(facet)}
          on={filter[facet].length > 0}
          expanded={open?.facet === facet}
          onClick={({ currentTarget }) =>
            setOpen(open?.facet === facet ? null : { anchor: currentTarget, facet })
          }
          onClear={() => onChange((now) => ({ ...now, [facet]: [] }))}
        />
      ))}
      {isFiltering(filter) && (
        <button
          type="button"
          className="ar-inline bd-reset"
          onClick={() => onChange(() => EMPTY_BOARD_FILTER)}
        >
          {translate('ar.reset')}
        </button>
      )}
      {open && (
        <BoardFilterPopover
          key={open.facet}
          anchor={open.anchor}
          filter={filter}
          facets={boardFacets(found, filter)}
          nameOf={nameOf}
          shown={shown}
          onChange={onChange}
          onClose={() => setOpen(null)}
        />
      )}
    </>
  );
}
