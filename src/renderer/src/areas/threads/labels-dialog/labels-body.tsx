/*
 * Lays out the inside of the labels dialog: search field and sorting on top, and below them the
 * list for the current mode or a message in its place. The model in `dialog` holds the state, and
 * this code turns keys and clicks into calls on it. The focus can stay in the search field while
 * the arrow keys move through the hits. One generated id ties the field to the rows.
 */
import { Button } from 'bolm-ui/button';
import { SearchField } from 'bolm-ui/search-field';
import { Skeleton as SkeletonBlock } from 'bolm-ui/skeleton';
import { type KeyboardEvent, useId } from 'react';
import { translate } from '@/lib/texts/translate';
import { AreaEmptyLine } from '@/ui/area/area-lines';
import { errorText } from '@/ui/errors';
import { SegmentedControl } from '@/ui/segmented-control';
import { typesetText } from '@/ui/typeset-text';
import { FilterList } from './filter-list';
import { LabelSuggestions } from './label-suggestions';
import { ManageList } from './manage-list';
import type { LabelsModel } from './use-labels-dialog';

const Loading = () => (
  <div role="status" aria-busy aria-label={translate('art.l.loading')}>
    {[60, 44, 72, 52, 38].map((width) => (
      <div key={width} className="lab-row">
        <SkeletonBlock w={16} h={16} />
        <span className="lab-name">
          <SkeletonBlock w={`${width}%`} />
        </span>
        <SkeletonBlock w={48} h={9} />
      </div>
    ))}
  </div>
);

function Content({ dialog, listId }: { dialog: LabelsModel; listId: string }) {
  const { labels, loadError, mode, hits, groups } = dialog;
  // A load error takes over only while there are no labels; if a later load fails, the labels
  // already there stay visible.
  if (!labels && loadError) {
    return (
      <div className="lab-empty" role="alert">
        <b>{translate('labels.failed')}</b>
        <p>{errorText(loadError)}</p>
        <Button size="sm" onClick={() => void dialog.load()}>
          {translate('ar.retry')}
        </Button>
      </div>
    );
  }
  // An empty array is truthy and goes on to the empty state below, so this covers just the time
  // before the first answer.
  if (!labels) return <Loading />;
  if (labels.length === 0 && hits.length === 0) {
    return (
      <div className="lab-empty">
        <b>{translate('labels.empty')}</b>
        <p>{typesetText(translate('labels.emptyHint'))}</p>
      </div>
    );
  }
  // Outside the filter mode, suggestions count as results too, so the message appears only when
  // both lists are empty.
  if (hits.length === 0 && (mode === 'filter' || groups.length === 0)) {
    return (
      <AreaEmptyLine action={translate('labels.searchClear')} onAction={dialog.clearSearch}>
        {translate('labels.none')}.
      </AreaEmptyLine>
    );
  }
  if (mode === 'filter') {
    return (
      <>
        <p className="lab-lead">{translate('art.l.filterLead')}</p>
        <FilterList dialog={dialog} id={listId} />
      </>
    );
  }
  return (
    <>
      {groups.length > 0 && <LabelSuggestions dialog={dialog} />}
      {hits.length > 0 && <ManageList dialog={dialog} id={listId} />}
    </>
  );
}

export function LabelsBody({ dialog }: { dialog: LabelsModel }) {
  const { mode, hits, active, search } = dialog;
  const listId = useId();

  // Arrows move the active row. Enter toggles the active label in filter mode and starts renaming
  // it otherwise; with Cmd or Ctrl it applies the filter or closes the dialog.
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const hit = hits[active];
    // Without hits, an arrow key falls through to the Enter check and returns, which leaves its
    // default action alone.
    if (step && hits.length > 0) {
      // Stops at both ends instead of wrapping: with five hits, ArrowDown on index 4 stays at 4.
      const next = Math.max(0, Math.min(active + step, hits.length - 1));
      dialog.setMarking(true);
      dialog.setActive(next);
      // Uses `next` because `active` still has the old value until the next render.
      document.getElementById(`${listId}-${next}`)?.scrollIntoView({ block: 'nearest' });
    } else if (event.key !== 'Enter') return;
    else if (event.metaKey || event.ctrlKey) (mode === 'filter' ? dialog.apply : dialog.close)();
    else if (hit) (mode === 'filter' ? dialog.togglePick : dialog.startRenaming)(hit.label);
    // Reached only for handled arrows and for Enter. Other keys have returned by now, or typing in
    // the field would be blocked.
    event.preventDefault();
  };

  // The field names an active descendant only in filter mode and only if a hit exists at that
  // index, so it never points to a row beyond the end of the hits.
  return (
    <>
      <div className="lab-bar">
        <SearchField
          ref={dialog.field}
          value={search}
          onChange={dialog.changeSearch}
          placeholder={translate('labels.search')}
          disabled={dialog.labels?.length === 0}
          role="combobox"
          aria-expanded={hits.length > 0}
          aria-controls={listId}
          aria-activedescendant={mode === 'filter' && hits[active] ? `${listId}-${active}` : undefined}
          onKeyDown={onKeyDown}
        />
        <SegmentedControl
          size="sm"
          label={translate('labels.sort')}
          value={dialog.sort}
          onChange={dialog.setSort}
          options={[
            { value: 'count', label: translate('labels.sort.count') },
            { value: 'recent', label: translate('labels.sort.recent') },
          ]}
        />
      </div>
      <Content dialog={dialog} listId={listId} />
    </>
  );
}
