/*
 * Renders the storage and diagnostics groups of the device page, and the dialog that shows the
 * diagnostics as text. Sizes and version come from the page info, which clearing the cache
 * replaces with a fresh answer. Clearing the cache and opening the diagnostics share one busy
 * state, so neither can start while the other runs. Opening the folder, checking for updates and
 * copying run outside that state.
 */
import { Button } from 'bolm-ui/button';
import { isFocusFree } from 'bolm-ui/return-focus';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { translate } from '@/lib/texts/translate';
import { getBridge, getPlatformConfig } from '@/store/state';
import { SettingsDialog } from '@/ui/settings-controls';
import { SettingsCard, SettingsField, SettingsGroupHead } from '@/ui/settings-rows';
import { getDevicePageApi, useDevicePageInfo } from '../page-info';
import { formatStorageSize } from './storage-size';
import './texts';
import './storage.css';

const toastDone = (title: string) => showToast({ title, tone: 'ok' });

/**
 * Used by the row's button and by the dialog. The toast appears only after the copy has succeeded;
 * a failure is swallowed by the empty second handler, which also prevents an unhandled rejection.
 */
function copyDiagnostics(): void {
  void getDevicePageApi()
    ?.copyDiagnostics()
    .then(
      () => toastDone(translate('dev1.diagCopied')),
      () => {},
    );
}

function DiagnosticsDialog({ text, onClose }: { text: string; onClose: () => void }) {
  return (
    <SettingsDialog
      title={translate('dev1.diagTitle')}
      note={translate('dev1.diagNote')}
      onClose={onClose}
      footer={
        <>
          <Button variant="ghost" onClick={onClose}>
            {translate('dev1.close')}
          </Button>
          <Button
            variant="primary"
            icon="copy"
            onClick={() => {
              // Closes without waiting for the copy, so the toast can appear after the dialog is
              // gone. The displayed text isn't passed on: the bridge call takes no argument.
              copyDiagnostics();
              onClose();
            }}
          >
            {translate('dev1.diagCopy')}
          </Button>
        </>
      }
    >
      <pre className="dev-diagnostics">{text}</pre>
    </SettingsDialog>
  );
}

/** Shows what the app stores on this computer, and diagnostics for the support team. */
export function DeviceStorageDiagnostics() {
  // The hooks have to stay above the early return below, because React needs the same hooks in the
  // same order on every render.
  const [info, takeInfo] = useDevicePageInfo();
  // Names the running job: its own button shows the spinner, and both buttons are disabled until
  // it is null again.
  const [busy, setBusy] = useState<'cache' | 'diag' | null>(null);
  // Also decides whether the dialog is open. The check is against null, so even an empty text
  // opens it.
  const [diagnostics, setDiagnostics] = useState<string | null>(null);
  const api = getDevicePageApi();
  if (!api) return null;

  // Ignores failures: they change nothing, and the person can't do anything about them.
  const run = (name: 'cache' | 'diag', work: () => Promise<void>) => {
    setBusy(name);
    // Resets the busy state after success and failure alike, or both buttons would stay disabled.
    // For the diagnostics this repeats a reset that has already happened.
    void work()
      .catch(() => {})
      .finally(() => setBusy(null));
  };
  const clearCache = async () => {
    // The answer carries the sizes after clearing, so no second load is needed. `takeInfo` also
    // overtakes a load that is still running, whose older figures could otherwise replace these.
    // If the call fails, neither the figures nor the toast change.
    takeInfo(await api.clearCache());
    toastDone(translate('dev1.cacheCleared'));
  };
  // Takes the element instead of the event, because React sets `currentTarget` only while the
  // handler runs, and the button is needed after an await.
  const openDiagnostics = (button: HTMLButtonElement) =>
    run('diag', async () => {
      // If this fails, the steps below are skipped: no dialog opens, and `run` makes the buttons
      // usable again.
      const text = await api.diagnostics();
      // Enables and focuses the button before the dialog opens, so that it gets the focus back when the dialog closes.
      flushSync(() => setBusy(null));
      // The person may have moved on while the text was loading, so the button takes the focus
      // only if nothing else holds it.
      if (isFocusFree()) button.focus();
      setDiagnostics(text);
    });
  const config = getPlatformConfig();
  const isLinux = config?.platform === 'linux';
  // An unpackaged build is reported first, on Linux too. While the info is loading or has failed,
  // `packaged` is undefined rather than false, so the app counts as packaged.
  const originText = () => {
    if (info?.packaged === false) return translate('dev1.versionDev');
    // Packages for Linux are neither signed nor checked.
    return isLinux ? undefined : translate('dev1.versionSub');
  };
  return (
    <>
      <SettingsGroupHead>{translate('dev1.storage')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField title={translate('dev1.data')} sub={translate('dev1.dataSub')}>
          <span className="dev-size">{formatStorageSize(info?.storage.data)}</span>
          <Button size="sm" variant="ghost" onClick={() => void api.revealData().catch(() => {})}>
            {translate(isLinux ? 'dev1.revealFolder' : 'dev1.reveal')}
          </Button>
        </SettingsField>
        <SettingsField title={translate('dev1.cache')} sub={translate('dev1.cacheSub')}>
          <span className="dev-size">{formatStorageSize(info?.storage.cache)}</span>
          <Button
            size="sm"
            variant="ghost"
            loading={busy === 'cache'}
            disabled={busy !== null}
            onClick={() => run('cache', clearCache)}
          >
            {translate('dev1.cacheClear')}
          </Button>
        </SettingsField>
      </SettingsCard>

      <SettingsGroupHead>{translate('dev1.diag')}</SettingsGroupHead>
      <SettingsCard>
        <SettingsField
          title={translate('dev1.version', { version: info?.version || config?.version || '' })}
          sub={originText()}
        >
          {config?.updates && (
            <Button
              size="sm"
              variant="ghost"
              onClick={() =>
                void getBridge()
                  ?.update.check()
                  .catch(() => {})
              }
            >
              {translate('dev1.checkUpdates')}
            </Button>
          )}
        </SettingsField>
        <SettingsField title={translate('dev1.diagRow')} sub={translate('dev1.diagRowSub')}>
          <Button
            size="sm"
            variant="ghost"
            loading={busy === 'diag'}
            disabled={busy !== null}
            onClick={(event) => openDiagnostics(event.currentTarget)}
          >
            {translate('dev1.diagOpen')}
          </Button>
          <Button size="sm" icon="copy" onClick={copyDiagnostics}>
            {translate('dev1.diagCopy')}
          </Button>
        </SettingsField>
      </SettingsCard>
      {diagnostics !== null && <DiagnosticsDialog text={diagnostics} onClose={() => setDiagnostics(null)} />}
    </>
  );
}
