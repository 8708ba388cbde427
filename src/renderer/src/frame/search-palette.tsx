/*
 * Shows the search dialog and connects typing, scopes, selection and opening. Each render derives
 * the results from the query, cuts them into sections and flattens those into `rows`, the order
 * that the arrow keys follow. The selection is kept as an id with its last index, so it survives
 * rows being added above it and has a fallback when its row disappears. Mouse, keyboard, tabs and
 * the empty state all go through the same few functions: `search` for a new text or scope,
 * `moveTo` for the selection, and `openResult` or `open` for leaving.
 */
import { Icon } from 'bolm-ui/icon';
import { Kbd } from 'bolm-ui/kbd';
import { useReturnFocus } from 'bolm-ui/return-focus';
import { Dialog } from 'radix-ui';
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { loadThreadList } from '@/store/inbox/thread-inbox';
import { getState } from '@/store/state';
import { leaveSettings } from '@/ui/leave-settings';
import { shortcutLabel } from '@/ui/platform';
import { groupSearchResults, nextSearchScope, type SearchResult, type SearchScope } from './search-groups';
import { NothingFound } from './search-nothing-found';
import { ResultPreview } from './search-preview';
import type { PaletteActions } from './search-results';
import { SearchSectionRows, searchRowId } from './search-rows';
import { SearchTabs } from './search-tabs';
import { useSearchResults } from './use-search-results';
import { isPending, useServiceHits, whyNothing } from './use-service-hits';
import './search-texts';
import './search-palette.css';

interface SearchPaletteProps extends PaletteActions {
  onClose: () => void;
}

const LIST_ID = 'pal-list';

/**
 * Loads only if the list was never loaded or its last attempt failed, and not while a load is
 * running or the list is marked missing. That makes it fit for both opening the palette and the
 * retry button.
 */
function loadThreadsOnce(): void {
  const { loaded, loading, missing, error } = getState().threadList;
  if ((!loaded || error) && !loading && !missing) void loadThreadList();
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

/** A row that has moved under a resting mouse opens on click only after this time. */
const READ_MS = 800;

/**
 * The dialog is open for as long as this component is mounted, so `onClose` has to make the parent
 * remove it.
 */
export function SearchPalette({ onClose, ...actions }: SearchPaletteProps) {
  const [text, setText] = useState('');
  const [scope, setScope] = useState<SearchScope>('all');
  /** The selected result. It stays selected when more results arrive, so that Enter opens what the person saw. */
  const [chosen, setChosen] = useState<{ id: string; index: number } | null>(null);
  /** The id of the result to which the mouse was last moved. */
  const pointed = useRef<string>(undefined);
  const field = useRef<HTMLInputElement>(null);
  const { remember, onCloseAutoFocus } = useReturnFocus();
  // Only the query is trimmed. The field keeps the text as typed, or a space at the end would
  // vanish before the next word.
  const query = text.trim();
  const hits = useServiceHits(query);
  const results = useSearchResults(query, actions, hits);
  // Passing the selected id keeps that result listed even if its group is cut shorter than its
  // rank.
  const sections = groupSearchResults(results, scope, query, chosen?.id);
  const rows = sections.flatMap((section) => section.shown);
  const found = rows.findIndex(({ id }) => id === chosen?.id);
  // If the selected result is gone, the row at its old position takes over, or the last row if the
  // list is now shorter: index 4 with three rows gives 2. Without rows this is -1 and nothing is
  // selected.
  const index = found < 0 ? Math.min(chosen?.index ?? 0, rows.length - 1) : found;
  const selected = rows[index];
  // A string compares by value, so the effect below runs only when the ids or their order change.
  // The `rows` array itself is new on each render.
  const order = rows.map(({ id }) => id).join();
  const movedAt = useRef(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the rows change their order
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the time is counted from when the new
    // order can first be seen.
    movedAt.current = performance.now();
  }, [order]);

  useEffect(loadThreadsOnce, []);
  const retry = () => {
    hits.retry();
    loadThreadsOnce();
  };
  const selectedId = selected && searchRowId(selected);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a row may move while it stays selected
  useLayoutEffect(() => {
    // With `nearest`, a row that is already in view doesn't scroll the list.
    if (selectedId) document.getElementById(selectedId)?.scrollIntoView({ block: 'nearest' });
  }, [selectedId, index]);

  useLayoutEffect(() => {
    // Turns the fallback row into a real choice. Otherwise the first row would be selected only by
    // position, and a file arriving above it would take its place. The next render finds the id,
    // so this doesn't repeat.
    if (selected && found < 0) setChosen({ id: selected.id, index });
  }, [selected, found, index]);

  // A new text or scope drops the selection, so it starts again at the first row. The focus
  // returns to the field because the call may come from a button, and Enter opens a result only
  // from the field.
  const search = (next: string, within: SearchScope) => {
    setText(next);
    setScope(within);
    setChosen(null);
    field.current?.focus();
  };
  const moveTo = (at: number) => {
    // Clamps at both ends, so the arrow keys stop at the first and last row instead of wrapping
    // around. In an empty list the row is undefined and nothing happens.
    const row = rows[Math.max(0, Math.min(at, rows.length - 1))];
    if (row) setChosen({ id: row.id, index: rows.indexOf(row) });
  };
  // Closes the palette before running the action.
  const leaveFor = (run: () => void) => {
    onClose();
    run();
  };
  const open = (run: () => void) => leaveFor(() => leaveSettings(run));
  // Settings results skip `leaveSettings`, as does the result with the id `x-settings`. Those in
  // the settings group whose id starts with `s-mod-` go through it like results of the other
  // groups.
  const openResult = ({ group, id, run }: SearchResult) =>
    (group === 'settings' && !id.startsWith('s-mod-')) || id === 'x-settings' ? leaveFor(run) : open(run);

  const onKeyDown = (event: KeyboardEvent) => {
    const { key } = event;
    if (key === 'ArrowDown') moveTo(index + 1);
    else if (key === 'ArrowUp') moveTo(index - 1);
    else if (key === 'Enter' && event.target === field.current) selected && openResult(selected);
    else return;
    event.preventDefault();
  };

  /** Tab changes the search scope. Handled in the capture phase, before the dialog uses it to move the focus. */
  const takeTab = (event: KeyboardEvent) => {
    if (event.key !== 'Tab') return;
    event.preventDefault();
    event.stopPropagation();
    // Shift+Tab goes backwards. From `all`, Tab leads to `messages` and Shift+Tab wraps around to
    // `settings`.
    search(text, nextSearchScope(scope, event.shiftKey ? -1 : 1));
  };

  return (
    <Dialog.Root open onOpenChange={(next) => next || onClose()}>
      <Dialog.Portal>
        <Dialog.Overlay className="bw-scrim pal-scrim">
          <Dialog.Content
            ref={remember}
            className="pal"
            aria-describedby={undefined}
            onKeyDownCapture={takeTab}
            onKeyDown={onKeyDown}
            onOpenAutoFocus={(event) => {
              // By default, the dialog would also select any text that has already been typed.
              event.preventDefault();
              field.current?.focus();
            }}
            // Moves the focus back, unless the place that was opened has taken it.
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
            <SearchTabs
              scope={scope}
              query={query}
              results={results}
              moreFiles={hits.files.more}
              loading={isPending(hits)}
              onPick={(next) => search(text, next)}
            />
            <div className="pal-body">
              {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus in the field on a click */}
              <div
                className="pal-list bw-scroll"
                // biome-ignore lint/a11y/noNoninteractiveTabindex: a scrollable area must be reachable by keyboard
                tabIndex={0}
                onMouseDown={(event) => event.preventDefault()}
              >
                <div id={LIST_ID} role="listbox" aria-label={translate('ars.label')}>
                  {sections.map((section) => (
                    <SearchSectionRows
                      key={section.group}
                      section={section}
                      query={query}
                      selected={selected}
                      onPoint={(result) => {
                        // Remembered apart from the selection, which the arrow keys also change. A
                        // click is judged by where the mouse was last moved.
                        pointed.current = result.id;
                        moveTo(rows.indexOf(result));
                      }}
                      onPress={(result, byMouse) => {
                        // The row has just moved under a mouse that was pointing at another one.
                        const slid =
                          byMouse &&
                          pointed.current &&
                          pointed.current !== result.id &&
                          performance.now() - movedAt.current < READ_MS;
                        // Example: the mouse rests on row A and a file slides in under it. A click
                        // 300 ms later only selects the file, while one after 800 ms opens it. If
                        // the mouse hasn't pointed at any row yet, the click opens at once.
                        if (slid) moveTo(rows.indexOf(result));
                        else openResult(result);
                        // Counts the pressed row as pointed at, so a second click on it opens it
                        // without waiting.
                        pointed.current = result.id;
                      }}
                      onMore={(group) => search(text, group)}
                    />
                  ))}
                </div>
                <div className="pal-none" role="status">
                  {rows.length === 0 && (
                    <NothingFound
                      why={whyNothing(hits, scope)}
                      onRetry={retry}
                      query={query}
                      scope={scope}
                      onAll={() => search(text, 'all')}
                      onClear={() => search('', 'all')}
                      onOpen={open}
                    />
                  )}
                </div>
                {scope === 'all' && rows.length > 0 && hits.files.error && (
                  <p className="pal-nothing">
                    {translate('ars.filesError')}{' '}
                    <button type="button" onClick={retry}>
                      {translate('ar.retry')}
                    </button>
                  </p>
                )}
                {(scope === 'messages' || scope === 'threads') && query && (
                  <p className="pal-nothing">{translate('ars.msgLocal')}</p>
                )}
              </div>
              {selected && (
                <ResultPreview result={selected} onOpen={() => openResult(selected)} onOther={open} />
              )}
            </div>
            <Footer />
          </Dialog.Content>
        </Dialog.Overlay>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
