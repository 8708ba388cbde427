/*
 * Lists files in date sections, as rows or as tiles, below a header with search, tabs and filters.
 * The filter state yields a query, the query drives the paged loading, and files known to be gone
 * are taken out before the result is grouped, counted or shared. The pictures among them are
 * published for the side panel, which can ask for further pages through the same group. Leaving
 * the page withdraws the group and closes the files panel. Deletion goes through one dialog, fed
 * by the same actions object as the entries.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { useEffect, useRef, useState } from 'react';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { withoutGoneFiles } from '@/store/conversations/files';
import { closeAreaPanel } from '@/store/panels';
import { getState, useStore } from '@/store/state';
import { AreaHeader } from '@/ui/area/area-header';
import { AreaSectionHead } from '@/ui/area/area-lines';
import { AreaErrorBar, ErrorFull } from '@/ui/area/area-states';
import { AreaTabs } from '@/ui/area/area-tabs';
import { AreaView } from '@/ui/area/area-view';
import { LoadMore } from '@/ui/area/load-more';
import { NearRows } from '@/ui/area/near-rows';
import { dayKey } from '@/ui/dates';
import { errorText } from '@/ui/errors';
import { useRowFocus } from '@/ui/row-focus';
import { SegmentedControl } from '@/ui/segmented-control';
import { fileKey, isPreviewableImage } from './file-facts';
import { AuthorFilter, PlaceFilter } from './file-filters';
import { useFileOrigin } from './file-origin';
import { FileRow, FileTile } from './file-row';
import { groupFilesByDate } from './file-sections';
import { FilesDeleteDialog } from './files-delete-dialog';
import { FilesEmpty } from './files-empty';
import { FilesSkeleton } from './files-skeleton';
import { storedFilesView, storeFilesView } from './files-view';
import { NO_IMAGES, publishImageGroup } from './shown-files';
import { useFileActions } from './use-file-actions';
import { FILE_TABS, useFileFilters } from './use-file-filters';
import { useFileList } from './use-file-list';
import './texts';
import './files.css';

const AHEAD_PX = 400;
/**
 * The single height given to NearRows for the rows of the list view; the grid doesn't use it.
 */
const ROW_PX = 50;
/** On a narrow page, these tabs are shown only while they are selected. */
const RARE_TABS = ['other', 'legacy'];

/**
 * Has to match the form in which the store names an open files panel, since it is compared with
 * `areaPanel`.
 */
const panelKey = (key: string) => `files:${key}`;

export function FilesPage() {
  // Passed as a function, so the storage is read for the first render and not on later ones.
  const [view, setView] = useState(storedFilesView);
  const filters = useFileFilters();
  const { tab, isLegacy } = filters;
  const { items, cursor, loading, error, loadFirst, loadMore } = useFileList(filters.query);
  const gone = useStore((state) => state.goneFiles);
  const open = useStore((state) => state.areaPanel);
  const originOf = useFileOrigin();
  const actions = useFileActions();
  const body = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(body);
  // Re-renders when the day changes, since the first section is "today".
  useTimeText(() => dayKey(Date.now()));

  // Can be empty while `items` is not, so the checks below choose between the two on purpose.
  const files = withoutGoneFiles(items, gone);
  // A failure blocks automatic loading, or reaching the end of the list would repeat the failed
  // request again and again.
  const canLoadMore = cursor !== null && !loading && !error;
  // The header shows a count only in this state. With 55 files, the first page brings 40 and a
  // cursor, and 40 would be a wrong total.
  const isDone = cursor === null && !loading && !error;

  // The side panel uses this to load further pages. After a failure, only the person can retry.
  const more = useRef(loadMore);
  // Replaced on each render, so the function published once below still sees the newest cursor,
  // loading state and query.
  more.current = () => {
    if (canLoadMore) loadMore();
  };
  // Joined into one string so that the effect compares the keys by content. An array would be a
  // new value on each render and publish the group each time.
  const images = files.filter(isPreviewableImage).map(fileKey).join('\n');
  useEffect(() => {
    // Splitting an empty string gives one empty key instead of none, hence the check.
    const keys = images ? images.split('\n') : [];
    // `more` stays true while a page is loading or after one has failed; a call made then is
    // dropped by the guard in `more.current`.
    publishImageGroup({ keys, more: cursor !== null, loadMore: () => more.current() });
  }, [images, cursor]);
  // Kept apart from the effect above so that the cleanup belongs to leaving the page. As a cleanup
  // of that effect, it would close the panel whenever another page brought pictures.
  useEffect(
    () => () => {
      publishImageGroup(NO_IMAGES);
      closeAreaPanel('files');
    },
    [],
  );

  const list = () =>
    groupFilesByDate(files).map(({ key, label, items: section }) => {
      const Entry = view === 'grid' ? FileTile : FileRow;
      // A function and not a finished list, so that NearRows can ask for just some of a section's
      // rows. The grid calls it with the whole section.
      const entries = (some: readonly FileItem[]) => (
        <ul className={view === 'grid' ? 'file-grid' : 'file-list'}>
          {some.map((file) => (
            <Entry
              key={fileKey(file)}
              file={file}
              origin={originOf(file)}
              current={open === panelKey(fileKey(file))}
              actions={actions}
            />
          ))}
        </ul>
      );
      return (
        <section key={key} aria-label={label}>
          <AreaSectionHead n={section.length}>{label}</AreaSectionHead>
          {view === 'grid' ? (
            entries(section)
          ) : (
            <NearRows items={section} height={ROW_PX} first>
              {entries}
            </NearRows>
          )}
        </section>
      );
    });

  const content = () => {
    // Tests `items`, not `files`: if a further page fails, the loaded entries stay and the error
    // goes into the bar below them.
    if (error && items.length === 0) {
      const text = translate('arf.loadFailed');
      return (
        <ErrorFull text={text} detail={errorText(error)} cause={error} onRetry={() => void loadFirst()} />
      );
    }
    // A new query keeps the former files until its answer arrives, so the skeleton appears only
    // when there is nothing loaded to show.
    if (loading && items.length === 0) return <FilesSkeleton view={view} />;
    // If all loaded files were deleted, further pages may still have some.
    if (files.length === 0 && cursor === null && !loading) return <FilesEmpty filters={filters} />;
    return (
      <>
        {isLegacy && (
          <Notice icon="history" className="ar-note-bar">
            {translate('files.legacyNote')}
          </Notice>
        )}
        {list()}
        {Boolean(error) && <AreaErrorBar onAction={loadMore}>{translate('files.moreFailed')}</AreaErrorBar>}
        <LoadMore ready={canLoadMore} onReach={loadMore} ahead={AHEAD_PX}>
          {cursor !== null && !error && (
            <div className="file-more">
              <Button variant="ghost" size="sm" loading={loading} onClick={loadMore}>
                {translate('files.loadMore')}
              </Button>
            </div>
          )}
        </LoadMore>
      </>
    );
  };

  return (
    <AreaView label={translate('files.title')}>
      {(wide) => (
        <>
          <AreaHeader
            title={translate('files.title')}
            titleTip={translate('files.lead')}
            count={isDone && files.length > 0 ? files.length : undefined}
            extra={
              <SegmentedControl
                size="sm"
                label={translate('arf.view')}
                value={view}
                onChange={(next) => {
                  setView(next);
                  // Saved at once, so the page starts with this view the next time it is opened.
                  storeFilesView(next);
                }}
                options={[
                  { value: 'list', label: '', icon: 'list', name: translate('arf.list') },
                  { value: 'grid', label: '', icon: 'grid', name: translate('arf.grid') },
                ]}
              />
            }
            search={{
              value: filters.search,
              onChange: filters.setSearch,
              placeholder: translate(isLegacy ? 'files.searchLegacy' : 'files.search'),
            }}
            parted={!isLegacy}
            below={
              <>
                <AreaTabs
                  label={translate('files.filterType')}
                  value={tab}
                  onChange={filters.setTab}
                  items={FILE_TABS.filter((id) => wide || id === tab || !RARE_TABS.includes(id)).map(
                    (id) => ({
                      id,
                      label: translate(`files.filter.${id}`),
                    }),
                  )}
                />
                {!isLegacy && (
                  <div className="ar-part">
                    <AuthorFilter value={filters.author} onChange={filters.setAuthor} />
                    <PlaceFilter value={filters.place} onChange={filters.setPlace} />
                  </div>
                )}
              </>
            }
          />
          {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus between the files in it */}
          <div ref={body} className="ar-body bw-scroll" onKeyDown={moveFocus}>
            {content()}
          </div>
          <FilesDeleteDialog
            actions={actions}
            onDeleted={(file) => {
              // Reads the store at this moment, because the person may have opened another file
              // while the deletion was running. The panel closes only if it still shows the
              // deleted file.
              if (getState().areaPanel === panelKey(fileKey(file))) closeAreaPanel('files');
            }}
          />
        </>
      )}
    </AreaView>
  );
}
