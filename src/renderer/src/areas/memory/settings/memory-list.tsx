/*
 * Shows the memory entries in the settings as grouped cards, with a search field and two filters
 * above them. The entries and the filter belong to the parent: controls hand a new filter up, and
 * the next render filters and groups the list again. Rows open an entry through onOpen, while
 * proposals can be decided on directly in their row and then ask the parent to reload.
 */
import { Group } from 'bolm-ui/group';
import { ListRow } from 'bolm-ui/list-row';
import { SearchField } from 'bolm-ui/search-field';
import { Select } from 'bolm-ui/select';
import { Skeleton } from 'bolm-ui/skeleton';
import { Fragment } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { MEMORY_CONFIDENCES, MEMORY_TYPES } from '@/rules/memories';
import { NearRows } from '@/ui/area/near-rows';
import { formatRelative } from '@/ui/dates';
import { SettingsAddRow, SettingsCard, SettingsEmpty, SettingsGroupHead } from '@/ui/settings-rows';
import {
  filterMemories,
  groupMemories,
  isProposal,
  type MemoryFilter,
  memoryConfidenceLabel,
  memoryTitle,
  memoryTypeLabel,
  NO_FILTER,
} from '../records';
import { useMemoryOrigin } from '../use-memory-origin';
import { ProposalActions } from './proposal-actions';

/**
 * The literal type matters: as a plain string, the value wouldn't fit the type of the filter's
 * fields.
 */
const ALL = 'all' as const;
/**
 * The row height in pixels that NearRows gets along with a group's entries. It calls back with the
 * ones to render.
 */
const ROW_PX = 58;

/**
 * The list keeps no state of its own. `list` holds the unfiltered entries, and onReload is called
 * after a proposal was accepted or discarded.
 */
interface MemoryListProps {
  list: readonly MemoryEntry[];
  filter: MemoryFilter;
  setFilter: (filter: MemoryFilter) => void;
  onReload: () => void;
  onOpen: (id: string) => void;
  onNew: () => void;
}

/**
 * The end of a row depends on the entry: a proposal gets its buttons, a changed entry its author
 * and the relative time, and one without a time just the author.
 */
function Line({
  entry,
  onReload,
  onOpen,
}: { entry: MemoryEntry } & Pick<MemoryListProps, 'onReload' | 'onOpen'>) {
  const origin = useMemoryOrigin();
  // An entry without a last editor is credited to its origin.
  const by = origin.text(entry.updated_by ?? entry.origin);
  return (
    <ListRow
      variant="item"
      look="card"
      label={memoryTitle(entry)}
      title={
        <>
          {memoryTitle(entry)}
          <small>{memoryConfidenceLabel(entry.confidence)}</small>
        </>
      }
      sub={entry.description}
      onClick={() => onOpen(entry.id)}
      end={
        isProposal(entry) ? (
          <ProposalActions entry={entry} onDone={onReload} />
        ) : entry.updated_at ? (
          `${by} · ${formatRelative(entry.updated_at)}`
        ) : (
          by
        )
      }
    />
  );
}

/**
 * Each control copies the current filter and replaces one field, so a search keeps the chosen
 * type. The button in the empty state resets all three fields at once. The row for adding an entry
 * sits in the card of the last group, so it appears once, and not at all if nothing matches.
 */
export function MemoryList({ list, filter, setFilter, onReload, onOpen, onNew }: MemoryListProps) {
  // Filtering comes before grouping, so the counts in the headings cover the matches only, and a
  // type without matches loses its heading.
  const groups = groupMemories(filterMemories(list, filter));
  return (
    <>
      <div className="mem-tools">
        <SearchField
          value={filter.query}
          placeholder={translate('memory.search')}
          onChange={(query) => setFilter({ ...filter, query })}
        />
        <Select
          size="sm"
          name={translate('memory.filterType')}
          value={filter.type}
          onChange={(type) => setFilter({ ...filter, type })}
          options={[
            { value: ALL, label: translate('memory.allTypes') },
            ...MEMORY_TYPES.map((value) => ({ value, label: memoryTypeLabel(value) })),
          ]}
        />
        <Select
          size="sm"
          name={translate('memory.filterConfidence')}
          value={filter.confidence}
          onChange={(confidence) => setFilter({ ...filter, confidence })}
          options={[
            { value: ALL, label: translate('memory.allConfidence') },
            ...MEMORY_CONFIDENCES.map((value) => ({ value, label: memoryConfidenceLabel(value) })),
          ]}
        />
      </div>
      {groups.length === 0 && (
        <SettingsCard>
          <SettingsEmpty action={translate('files.reset')} onAction={() => setFilter(NO_FILTER)}>
            {translate('memory.noMatch')}
          </SettingsEmpty>
        </SettingsCard>
      )}
      {groups.map(({ key, items }, index) => (
        <Fragment key={key}>
          <SettingsGroupHead count={items.length}>
            {key === 'proposals' ? translate('memory.group.proposals') : memoryTypeLabel(key)}
          </SettingsGroupHead>
          <SettingsCard>
            <NearRows items={items} height={ROW_PX}>
              {(near) => (
                <Group divided>
                  {near.map((entry) => (
                    <Line key={entry.id} entry={entry} onReload={onReload} onOpen={onOpen} />
                  ))}
                </Group>
              )}
            </NearRows>
            {index === groups.length - 1 && (
              <SettingsAddRow onClick={onNew}>{translate('memory.add')}</SettingsAddRow>
            )}
          </SettingsCard>
        </Fragment>
      ))}
    </>
  );
}

/**
 * The remainders vary the bar widths so that the rows look like text: the upper bars are 30, 42,
 * 54 and 30 percent wide, the lower ones 60, 80, 60 and 80.
 */
export const MemoryListSkeleton = () => (
  <div className="mem-skeleton" role="status" aria-label={translate('loading')}>
    {[0, 1, 2, 3].map((row) => (
      <div key={row}>
        <span>
          <Skeleton w={`${30 + (row % 3) * 12}%`} h={12} r={3} />
          <Skeleton w={`${60 + (row % 2) * 20}%`} h={10} r={3} />
        </span>
        <Skeleton w={56} h={10} r={3} />
      </div>
    ))}
  </div>
);
