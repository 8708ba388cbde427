/*
 * Runs the memory page of the settings: it loads the entries and switches between the list, the
 * form for a new entry and the detail view. The mode, the filter and the loaded list live in
 * MemoryPage, so they outlast a visit to an entry. The views below report back through callbacks,
 * which change the mode, load the list again, or both. An entry requested from elsewhere is picked
 * up when the page mounts.
 */
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { MenuItem } from 'bolm-ui/menu';
import { useLayoutEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getApi, useStore } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsEmpty, SettingsPageHead } from '@/ui/settings-rows';
import { useLatestLoad } from '@/ui/use-latest-load';
import { takePendingMemory } from '../pending-memory';
import { NO_FILTER } from '../records';
import { MemoryBackLink, MemoryDetail } from './memory-detail';
import { MemoryForm } from './memory-form-page';
import { MemoryList, MemoryListSkeleton } from './memory-list';
import { attempt } from './proposal-actions';
import { useMemoryChanges } from './use-memory-changes';
import '@/agents/memories/texts';
import '../texts';
import '../memory.css';

/**
 * Only the detail view carries an id, so it can't be opened without one.
 */
type Mode = { kind: 'list' } | { kind: 'new' } | { kind: 'detail'; id: string };

interface ResetDialogProps {
  count: number;
  inOrg: boolean;
  onClose: () => void;
  onDone: () => void;
}

function ResetDialog({ count, inOrg, onClose, onDone }: ResetDialogProps) {
  const reset = async () => {
    // Filled in by the request and read afterwards by the function that builds the toast. If the
    // text were passed as a ready string, it would be built before the request and report 0.
    let deleted = 0;
    const done = await attempt(
      async () => {
        deleted = await getApi()!.resetMemories();
      },
      () => translate('memory.resetDone', { n: deleted }),
    );
    // A failed reset keeps the dialog open. Only a successful one closes it and reloads the list.
    if (!done) return;
    onClose();
    onDone();
  };
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('memory.resetTitle')}
      confirm={translate('memory.resetAll')}
      onConfirm={reset}
      onClose={onClose}
    >
      {translate(inOrg ? 'memory.resetLeadOrg' : 'memory.resetLeadPersonal', { n: count })}
    </ConfirmDialog>
  );
}

/** The page for memories in the settings. */
export function MemoryPage() {
  const [mode, setMode] = useState<Mode>({ kind: 'list' });
  const [filter, setFilter] = useState(NO_FILTER);
  const [resetting, setResetting] = useState(false);
  const inOrg = useStore((state) => state.contextOrgId !== null);
  // The hooks run before the early returns below, as React requires. The list is therefore also
  // kept up to date while an entry or the form is open.
  const { data, failure, load } = useLatestLoad(null, () => getApi()!.listMemories());
  const reload = () => void load();
  useMemoryChanges(reload);
  // A layout effect switches the mode before the browser paints, so the list doesn't flash up
  // first. If React runs the effect a second time, the id is already taken and null leaves the
  // mode alone.
  useLayoutEffect(() => {
    const id = takePendingMemory();
    if (id) setMode({ kind: 'detail', id });
  }, []);

  // Cancelling a new entry changes nothing on the server, so this way back does without a reload.
  const toList = () => setMode({ kind: 'list' });
  // Used after saving a new entry and for every way out of the detail view, where the entry may
  // have been changed or deleted.
  const toFreshList = () => {
    toList();
    reload();
  };
  const add = () => setMode({ kind: 'new' });
  if (mode.kind === 'detail') return <MemoryDetail id={mode.id} onBack={toFreshList} />;
  if (mode.kind === 'new')
    return (
      <>
        <MemoryBackLink onClick={toList} />
        <SettingsPageHead title={translate('memory.newTitle')} />
        <MemoryForm onCancel={toList} onSaved={toFreshList} />
      </>
    );

  // Null means that the first load is still running and shows the skeleton. A failure without data
  // becomes an empty list, so the count is 0 and the error fills the page. If a reload fails while
  // there are 5 entries, the count stays 5 and a banner appears above them.
  const list = data ?? (failure === null ? null : []);
  const count = list?.length ?? 0;
  return (
    <>
      <SettingsPageHead
        title={translate('memory.title')}
        count={count}
        sub={translate(inOrg ? 'memory.introOrg' : 'memory.introPersonal')}
        menu={
          count > 0 && (
            <MenuItem icon="trash" tone="danger" onSelect={() => setResetting(true)}>
              {translate('memory.resetAll')}
            </MenuItem>
          )
        }
      />
      {failure !== null && count === 0 ? (
        <SectionError
          error={failure}
          title={translate('memory.loadFailed')}
          unavailableTitle={translate('memory.unavailable')}
          onRetry={reload}
        />
      ) : (
        <>
          {failure !== null && <ErrorBanner onRetry={reload}>{failure}</ErrorBanner>}
          <LoadingSwitch loading={list === null} placeholder={<MemoryListSkeleton />}>
            {count === 0 ? (
              <SettingsCard>
                <SettingsEmpty action={translate('memory.add')} onAction={add}>
                  {translate('memory.emptyHint')}
                </SettingsEmpty>
              </SettingsCard>
            ) : (
              <MemoryList
                list={list ?? []}
                filter={filter}
                setFilter={setFilter}
                onReload={reload}
                onOpen={(id) => setMode({ kind: 'detail', id })}
                onNew={add}
              />
            )}
          </LoadingSwitch>
        </>
      )}
      {resetting && (
        <ResetDialog count={count} inOrg={inOrg} onClose={() => setResetting(false)} onDone={reload} />
      )}
    </>
  );
}
