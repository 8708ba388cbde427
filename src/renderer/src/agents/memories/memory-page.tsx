/*
 * Shows what one agent has contributed to the shared memory. The page loads the full list of
 * entries and shows an error with a retry, a skeleton or the list, depending on `failure` and
 * `data`; the link to the whole memory stays visible in each case. `Entries` then does the
 * narrowing on the client: first to entries tied to this agent's id, then to those that match the
 * search text.
 */
import { SearchField } from 'bolm-ui/search-field';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { openMemoryView } from '@/store/panels';
import { getApi } from '@/store/state';
import { formatDayMonth } from '@/ui/dates';
import { PaneGroup, PaneItemRow, PaneLinkRow } from '@/ui/pane-rows';
import { SectionError } from '@/ui/section-states';
import { useLatestLoad } from '@/ui/use-latest-load';
import { AgentPaneScroll, AgentPaneSkeleton } from '../column/pane';
import './texts';
import './memory-page.css';

/**
 * Limits the rows after the search has filtered them, so an entry beyond the first 30 can still be
 * reached with a narrower search.
 */
const MOST_SHOWN = 30;

function Entries({ agent: { id, name }, entries }: { agent: Agent; entries: readonly MemoryEntry[] }) {
  const [search, setSearch] = useState('');
  // One match is enough: an entry that this agent learned stays listed after another agent has
  // changed it.
  const own = entries.filter((entry) => [entry.origin, entry.updated_by].some((by) => by?.agent_id === id));
  if (own.length === 0) return <p className="ap-quiet">{translate('ac.mem.none', { name })}</p>;
  const query = search.trim().toLowerCase();
  // The fields are joined before the comparison, so one query can match the name, description or
  // content. `join` turns a null or undefined field into empty text.
  const found = own.filter((entry) =>
    [entry.name, entry.description, entry.content].join(' ').toLowerCase().includes(query),
  );
  return (
    <>
      <SearchField value={search} onChange={setSearch} placeholder={translate('ac.mem.search', { name })} />
      <div className="ap-memories">
        <PaneGroup>
          {found.slice(0, MOST_SHOWN).map((entry) => {
            // An entry that the agent both learned and changed later is labelled as learned,
            // although the date beside it is that of the last update.
            const learned = translate(entry.origin?.agent_id === id ? 'ac.mem.learned' : 'ac.mem.changed');
            const date = formatDayMonth(entry.updated_at ?? entry.created_at);
            return (
              <PaneItemRow
                key={entry.id}
                title={entry.description || entry.name}
                sub={date ? `${learned} · ${date}` : learned}
              />
            );
          })}
        </PaneGroup>
        {found.length === 0 && <p className="ap-quiet">{translate('ac.mem.noHit')}</p>}
      </div>
    </>
  );
}

/** Lists what the agent has learned or changed in the memory that all agents share. */
export function AgentMemoryPage({ agent }: { agent: Agent }) {
  const { data, failure, load } = useLatestLoad(null, () => getApi()!.listMemories());
  return (
    <AgentPaneScroll>
      {failure !== null && (
        <SectionError error={failure} title={translate('memory.loadFailed')} onRetry={() => void load()} />
      )}
      {failure === null && !data && <AgentPaneSkeleton />}
      {failure === null && data && <Entries agent={agent} entries={data} />}
      <PaneLinkRow icon="memory" onClick={openMemoryView}>
        {translate('ac.mem.all')}
      </PaneLinkRow>
    </AgentPaneScroll>
  );
}
