import type { UpdateState } from '@shared/bolm-bridge';
import { useEffect, useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import { policyMessage } from './client-policy';
import { useClientPolicy } from './policy-store';
import { openDownloadPage, updatesItself, useUpdaterState } from './updater';

/**
 * How long to wait for the next report of the updater. After that, the update counts as failed: the app didn't quit, or
 * the check found no update.
 */
const PATIENCE_MS = 30_000;

interface UpdateLock {
  /** The service's message to the person. */
  message: string | null;
  failed: boolean;
  busy: boolean;
  /** The progress from 0 to 100 during the download, otherwise null. */
  percent: number | null;
  label: string;
}

/** `started` means that the person has clicked the button, and `installing` that the app is about to quit. */
export function updateLockView(
  updater: UpdateState | null,
  own: { canUpdate: boolean; started: boolean; installing: boolean; overdue: boolean },
): Omit<UpdateLock, 'message'> {
  const { canUpdate, started, installing, overdue } = own;
  const status = updater?.status ?? 'idle';
  const failed = started && (overdue || status === 'error');
  const percent = started && status === 'downloading' ? (updater?.percent ?? null) : null;
  const label = () => {
    if (!canUpdate || failed) return translate('update.openDownload');
    if (installing || (started && status === 'ready')) return translate('update.restarting');
    return percent === null ? translate('update.now') : translate('update.downloading', { percent });
  };
  return { failed, busy: canUpdate && started && !failed, percent, label: label() };
}

/** The state of the screen that replaces the page when the service no longer supports this version. */
export function useUpdateLock(): UpdateLock & { press: () => void } {
  const { policy } = useClientPolicy();
  const updater = useUpdaterState();
  const [started, setStarted] = useState(false);
  const [installing, setInstalling] = useState(false);
  const [overdue, setOverdue] = useState(false);
  const canUpdate = updatesItself();
  const ready = started && updater?.status === 'ready';

  useEffect(() => {
    if (!ready || installing) return;
    setInstalling(true);
    void getBridge()?.update?.install();
  }, [ready, installing]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each report of the updater restarts the timeout
  useEffect(() => {
    setOverdue(false);
    if (!started) return;
    const timer = setTimeout(() => setOverdue(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [started, updater]);

  const view = updateLockView(updater, { canUpdate, started, installing, overdue });
  const press = () => {
    if (!canUpdate || view.failed) {
      openDownloadPage(policy);
      return;
    }
    setStarted(true);
    if (!['ready', 'downloading', 'checking'].includes(updater?.status ?? 'idle'))
      void getBridge()?.update?.check();
  };
  return { ...view, message: policyMessage(policy, currentLang()), press };
}
