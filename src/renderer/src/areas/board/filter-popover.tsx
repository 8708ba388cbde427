/*
 * Lets the person choose filter values in a popover, with one list per facet and a foot for
 * resetting and closing. Each choice goes to the parent through `onChange` at once, so the button
 * that shows the number of cards only closes the popover and has nothing to apply. The counts and
 * labels come from the parent. The rows of all lists share one wrapper with `useRowFocus`, so the
 * keyboard focus can move across facets.
 */
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { type ReactNode, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { AnchoredPopover } from '@/ui/area/anchored-popover';
import { useRowFocus } from '@/ui/row-focus';
import {
  type BoardFilter,
  EMPTY_BOARD_FILTER,
  type FacetName,
  type FacetValue,
  isFiltering,
  toggleFilterValue,
} from './filter';
import { withoutHash } from './names';

/** How many values of a facet are shown until the person expands the list. */
const SHOWN = 4;

interface FacetListProps {
  title: string;
  values: FacetValue[];
  chosen: readonly string[];
  nameOf: (value: string) => string;
  /**
   * Draws something in front of the label, such as an avatar; lists without it show only text.
   */
  lead?: (value: string) => ReactNode;
  onToggle: (value: string) => void;
}

/**
 * Shows one facet as toggle buttons, or nothing at all if it has no values, so that no title
 * stands alone.
 */
function FacetList({ title, values, chosen, nameOf, lead, onToggle }: FacetListProps) {
  // Each list expands on its own. Nothing sets this back to false, so a list stays expanded until
  // it unmounts.
  const [all, setAll] = useState(false);
  if (values.length === 0) return null;
  // With 7 values, 4 are shown and the button below offers the other 3. With 4 or fewer, both
  // lengths are equal and the button is left out. A chosen value beyond the fourth is hidden too
  // until then.
  const shown = all ? values : values.slice(0, SHOWN);
  return (
    <div className="ar-choices">
      <p className="bw-menu-label">{title}</p>
      {shown.map(({ value, n }) => (
        <button
          key={value}
          type="button"
          data-row
          className="bw-menu-item"
          aria-pressed={chosen.includes(value)}
          onClick={() => onToggle(value)}
        >
          {lead?.(value)}
          <span className="bw-menu-text">{withoutHash(nameOf(value))}</span>
          {chosen.includes(value) && <Icon name="check" size={14} />}
          <span className="ar-count">{n}</span>
        </button>
      ))}
      {values.length > shown.length && (
        <button type="button" data-row className="bw-menu-item bd-more" onClick={() => setAll(true)}>
          {translate('arb.filter.more', { n: values.length - shown.length })}
        </button>
      )}
    </div>
  );
}

const showText = (n: number): string =>
  n === 0 ? translate('arb.filter.showNone') : translate('arb.filter.showN', { n });

interface BoardFilterPopoverProps {
  anchor: HTMLElement;
  filter: BoardFilter;
  facets: Record<FacetName, FacetValue[]>;
  nameOf: (facet: FacetName, value: string) => string;
  /** The number of cards that the board shows with this filter. */
  shown: number;
  onChange: (change: (filter: BoardFilter) => BoardFilter) => void;
  onClose: () => void;
}

export function BoardFilterPopover(props: BoardFilterPopoverProps) {
  const { anchor, filter, facets, nameOf, shown, onChange, onClose } = props;
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);
  // Binds the props that the three lists have in common to one facet, so that `FacetList` handles
  // plain strings and needs no facet name.
  const facet = (name: FacetName) => ({
    values: facets[name],
    chosen: filter[name],
    nameOf: (value: string) => nameOf(name, value),
    // Toggles in the filter that `onChange` passes in, not in the `filter` prop, so that two quick
    // choices don't overwrite each other. The explicit `string` is needed because the lists of the
    // facets differ in type.
    onToggle: (value: string) =>
      onChange((now) => ({ ...now, [name]: toggleFilterValue<string>(now[name], value) })),
  });
  return (
    <AnchoredPopover anchor={anchor} label={translate('arb.filter.label')} onClose={onClose}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus between the choices in it */}
      <div ref={list} onKeyDown={moveFocus}>
        <FacetList {...facet('states')} title={translate('arb.filter.state')} />
        <FacetList
          {...facet('agents')}
          title={translate('arb.filter.agent')}
          lead={(id) => <AgentAvatar agentId={id} size={18} still />}
        />
        <FacetList
          {...facet('places')}
          title={translate('arb.filter.place')}
          lead={(id) => <Icon name={nameOf('places', id).startsWith('#') ? 'hash' : 'user'} size={14} />}
        />
      </div>
      <div className="bd-pop-foot">
        <Button
          size="sm"
          variant="ghost"
          disabled={!isFiltering(filter)}
          onClick={() => onChange(() => EMPTY_BOARD_FILTER)}
        >
          {translate('ar.reset')}
        </Button>
        <Button size="sm" variant="primary" onClick={onClose}>
          {showText(shown)}
        </Button>
      </div>
    </AnchoredPopover>
  );
}
