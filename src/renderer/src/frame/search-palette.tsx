import { Button } from 'bolm-ui/button';
import { EmptyState } from 'bolm-ui/empty-state';
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { useReturnFocus } from 'bolm-ui/return-focus';
import { Dialog } from 'radix-ui';
import { type KeyboardEvent, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { pendingGuideAgent } from '@/store/agents';
import { getState, useStore } from '@/store/state';
import { loadThreadList } from '@/store/thread-inbox';
import { leaveSettings } from '@/ui/leave-settings';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { shortcutLabel } from '@/ui/platform';
import { HighlightedText } from './highlighted-text';
import {
  groupSearchResults,
  nextSearchScope,
  SEARCH_SCOPES,
  type SearchGroup,
  type SearchResult,
  type SearchResults,
  type SearchScope,
  type SearchSection,
  searchGroupLabel,
} from './search-groups';
import { searchNames } from './search-names';
import { buildSearchResults, openAgentChat, type PaletteActions } from './search-results';
import { type ServiceHits, useServiceHits, whyNothing } from './use-service-hits';
import './search-texts';
import './search-palette.css';

interface SearchPaletteProps extends PaletteActions {
  onClose: () => void;
}

const LIST_ID = 'pal-list';
const rowId = (result: SearchResult) => `pal-${result.id}`;

function useResults(
  query: string,
  actions: PaletteActions,
  { cards, files, memories }: ServiceHits,
): SearchResults {
  const channels = useStore((state) => state.channels);
  const agents = useStore((state) => state.agents);
  const lists = useStore((state) => state.lists);
  const threads = useStore((state) => state.threads);
  const threadList = useStore((state) => state.threadList);
  const moduleNames = useStore((state) => state.moduleNames);
  const myId = useStore((state) => state.profile?.user.id);
  const { byId: agentsById } = useAgentsIndex();
  const { byId: humansById } = useHumansIndex();
  const names = useMemo(() => searchNames(myId, agentsById, humansById), [myId, agentsById, humansById]);
  const [given] = useState(actions);
  return useMemo(
    () =>
      buildSearchResults(query, { channels, agents, lists, threads, threadList, moduleNames }, names, given, {
        cards,
        files,
        memories,
      }),
    [query, channels, agents, lists, threads, threadList, moduleNames, names, given, cards, files, memories],
  );
}

interface TabsProps {
  scope: SearchScope;
  query: string;
  results: SearchResults;
  moreFiles: boolean;
  onPick: (scope: SearchScope) => void;
}

const Tabs = ({ scope, query, results, moreFiles, onPick }: TabsProps) => (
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
          <small>
            {results[each]?.length ?? 0}
            {each === 'files' && moreFiles && '+'}
          </small>
        )}
      </button>
    ))}
  </div>
);

interface RowProps {
  result: SearchResult;
  query: string;
  selected: boolean;
  onSelect: () => void;
  onOpen: () => void;
}

const Row = ({ result, query, selected, onSelect, onOpen }: RowProps) => (
  // biome-ignore lint/a11y/useKeyWithClickEvents: the field has the focus and handles every key
  // biome-ignore lint/a11y/useFocusableInteractive: see above
  <div
    role="option"
    id={rowId(result)}
    className="pal-row"
    aria-selected={selected}
    onPointerMove={onSelect}
    onClick={onOpen}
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
  onSelect: (result: SearchResult) => void;
  onOpen: (result: SearchResult) => void;
  onMore: (group: SearchGroup) => void;
}

function Section({ section, query, selected, onSelect, onOpen, onMore }: SectionProps) {
  const { group, total, shown, more } = section;
  const counted = query && group !== 'jump' && group !== 'actions';
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of options, not of fields
    <div role="group" aria-label={searchGroupLabel(group)} className="pal-section">
      <div className="pal-head" role="presentation">
        <span>
          {searchGroupLabel(group)} {counted && <small>{total}</small>}
        </span>
        {more > 0 && (
          <button type="button" tabIndex={-1} onClick={() => onMore(group)}>
            {translate('ars.moreN', { n: more })}
          </button>
        )}
      </div>
      {shown.map((result) => (
        <Row
          key={result.id}
          result={result}
          query={query}
          selected={result === selected}
          onSelect={() => onSelect(result)}
          onOpen={() => onOpen(result)}
        />
      ))}
    </div>
  );
}

interface PreviewProps {
  result: SearchResult;
  onOpen: () => void;
  /** The second of its buttons leads elsewhere. */
  onOther: (run: () => void) => void;
}

function Preview({ result, onOpen, onOther }: PreviewProps) {
  const { icon, kind, title, body, open, second } = result.preview();
  return (
    <aside className="pal-preview bw-scroll" aria-label={translate('ars.preview')}>
      <p className="pal-kind">
        <Icon name={icon} size={13} />
        {kind}
      </p>
      <h3>{title}</h3>
      {body}
      <div className="pal-actions">
        <Button size="sm" variant="primary" tabIndex={-1} onClick={onOpen}>
          {open}
        </Button>
        {second && (
          <Button size="sm" variant="ghost" tabIndex={-1} onClick={() => onOther(second.run)}>
            {second.label}
          </Button>
        )}
      </div>
    </aside>
  );
}

interface NothingProps {
  why: ReturnType<typeof whyNothing>;
  onRetry: () => void;
  query: string;
  scope: SearchScope;
  onAll: () => void;
  onClear: () => void;
  onOpen: (run: () => void) => void;
}

function Nothing({ why, onRetry, query, scope, onAll, onClear, onOpen }: NothingProps) {
  const guide = useStore((state) => pendingGuideAgent(state.agents));
  if (why === 'loading') return <p className="pal-nothing">{translate('ar.loading')}</p>;
  if (why === 'error') {
    return (
      <EmptyState
        size="section"
        icon="wifiOff"
        title={translate('empty.search.error.title')}
        actions={
          <Button size="sm" icon="refresh" onClick={onRetry}>
            {translate('ar.retry')}
          </Button>
        }
      >
        {translate('empty.search.error.text')}
      </EmptyState>
    );
  }
  if (scope !== 'all') {
    return (
      <p className="pal-nothing">
        {translate('ars.scopeEmpty')}{' '}
        <button type="button" onClick={onAll}>
          {translate('ars.all')}
        </button>
      </p>
    );
  }
  return (
    <EmptyState
      kind="filtered"
      size="section"
      title={translate('empty.nohit')}
      actions={
        <>
          {guide && (
            <Button size="sm" variant="primary" onClick={() => onOpen(() => openAgentChat(guide.id))}>
              {translate('ars.askZavi')}
            </Button>
          )}
          <Button size="sm" onClick={onClear}>
            {translate('ars.clear')}
          </Button>
        </>
      }
    >
      {translate('ars.nohit', { q: query })}
    </EmptyState>
  );
}

function loadThreadsOnce(): void {
  const { loaded, loading, missing } = getState().threadList;
  if (!loaded && !loading && !missing) void loadThreadList();
}

const Footer = () => (
  <footer className="pal-foot" aria-hidden>
    <span>
      <Kbd>↑</Kbd> <Kbd>↓</Kbd> {translate('ars.foot.select')}
    </span>
    <span>
      <Kbd>↵</Kbd> {translate('ars.foot.open')}
    </span>
    <span>
      <Kbd>⇥</Kbd> {translate('ars.foot.scope')}
    </span>
    <span>{shortcutLabel(translate('ars.foot.everywhere'))}</span>
  </footer>
);

export function SearchPalette({ onClose, ...actions }: SearchPaletteProps) {
  const [text, setText] = useState('');
  const [scope, setScope] = useState<SearchScope>('all');
  const [index, setIndex] = useState(0);
  const field = useRef<HTMLInputElement>(null);
  const { remember, onCloseAutoFocus } = useReturnFocus();
  const query = text.trim();
  const hits = useServiceHits(query);
  const results = useResults(query, actions, hits);
  const sections = groupSearchResults(results, scope, query);
  const rows = sections.flatMap((section) => section.shown);
  const selected = rows[Math.min(index, rows.length - 1)];

  useEffect(loadThreadsOnce, []);
  const selectedId = selected && rowId(selected);
  useLayoutEffect(() => {
    if (selectedId) document.getElementById(selectedId)?.scrollIntoView({ block: 'nearest' });
  }, [selectedId]);

  const search = (next: string, within: SearchScope) => {
    setText(next);
    setScope(within);
    setIndex(0);
    field.current?.focus();
  };
  const leaveFor = (run: () => void) => {
    onClose();
    run();
  };
  const open = (run: () => void) => leaveFor(() => leaveSettings(run));
  const openResult = ({ group, id, run }: SearchResult) =>
    (group === 'settings' && !id.startsWith('s-mod-')) || id === 'x-settings' ? leaveFor(run) : open(run);

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return;
    const { key, shiftKey } = event;
    if (key === 'ArrowDown') setIndex(Math.min(index + 1, rows.length - 1));
    else if (key === 'ArrowUp') setIndex(Math.max(0, Math.min(index, rows.length - 1) - 1));
    else if (key === 'Tab') search(text, nextSearchScope(scope, shiftKey ? -1 : 1));
    else if (key === 'Enter' && event.target === field.current) selected && openResult(selected);
    else return;
    event.preventDefault();
  };

  return (
    <Dialog.Root open onOpenChange={(next) => next || onClose()}>
      <Dialog.Portal>
        <Dialog.Overlay className="bw-scrim pal-scrim">
          <Dialog.Content
            className="pal"
            aria-describedby={undefined}
            onKeyDown={onKeyDown}
            onOpenAutoFocus={(event) => {
              remember();
              // By itself the dialog would also select what has been typed by now.
              event.preventDefault();
              field.current?.focus();
            }}
            // Unless the place that was opened has taken it.
            onCloseAutoFocus={onCloseAutoFocus}
          >
            <Dialog.Title className="bw-sr">{translate('ars.label')}</Dialog.Title>
            <div className="pal-field">
              <Icon name="search" size={16} />
              <input
                ref={field}
                role="combobox"
                value={text}
                placeholder={translate('ars.label')}
                aria-label={translate('ars.label')}
                aria-expanded
                aria-controls={LIST_ID}
                aria-activedescendant={selectedId}
                aria-autocomplete="list"
                autoComplete="off"
                spellCheck={false}
                onChange={(event) => search(event.target.value, scope)}
              />
              <Kbd>esc</Kbd>
            </div>
            <Tabs
              scope={scope}
              query={query}
              results={results}
              moreFiles={hits.files.more}
              onPick={(next) => search(text, next)}
            />
            <div className="pal-body">
              {/* biome-ignore lint/a11y/noStaticElementInteractions: a press on a row leaves the focus in the field */}
              <div
                className="pal-list bw-scroll"
                // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be reachable by keys
                tabIndex={0}
                onMouseDown={(event) => event.preventDefault()}
              >
                <div id={LIST_ID} role="listbox" aria-label={translate('ars.label')}>
                  {sections.map((section) => (
                    <Section
                      key={section.group}
                      section={section}
                      query={query}
                      selected={selected}
                      onSelect={(result) => setIndex(rows.indexOf(result))}
                      onOpen={openResult}
                      onMore={(group) => search(text, group)}
                    />
                  ))}
                </div>
                {rows.length === 0 && (
                  <Nothing
                    why={whyNothing(hits, scope)}
                    onRetry={hits.retry}
                    query={query}
                    scope={scope}
                    onAll={() => search(text, 'all')}
                    onClear={() => search('', 'all')}
                    onOpen={open}
                  />
                )}
                {scope === 'all' && rows.length > 0 && hits.files.error && (
                  <p className="pal-nothing">
                    {translate('ars.filesError')}{' '}
                    <button type="button" onClick={hits.retry}>
                      {translate('ar.retry')}
                    </button>
                  </p>
                )}
                {scope === 'messages' && rows.length > 0 && query && (
                  <p className="pal-nothing">{translate('ars.msgLocal')}</p>
                )}
              </div>
              {selected && <Preview result={selected} onOpen={() => openResult(selected)} onOther={open} />}
            </div>
            <Footer />
          </Dialog.Content>
        </Dialog.Overlay>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
