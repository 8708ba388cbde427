/*
 * Turns the page's actions into requests and applies their results to the list. Each action goes
 * through `run`, which takes its name and a function. Inside that function the service is called
 * first, and the list, the questions and the toasts change only afterwards, so a rejected call
 * leaves the rows as they were.
 */
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { ShareLifetime } from '@/lib/api/previews';
import type { Preview } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { copyShareLink } from '@/previews/copy-share-link';
import { openPreviewExternally, requestPreviewRestart } from '@/previews/preview-actions';
import { getApi } from '@/store/state';
import { toastFailure, useRequest } from '@/ui/use-request';
import { shareExpiryText } from './preview-groups';
import type { usePreviewList } from './use-preview-list';

/**
 * The keys are also the names that `run` accepts and `busy` can hold, so a new action needs an
 * entry here.
 */
const FAILED = {
  open: 'preview.openFailed',
  stop: 'preview.stopFailed',
  restart: 'preview.restartFailed',
  share: 'preview.shareFailed',
  delete: 'previews.deleteFailed',
  purge: 'previews.deleteFailed',
} as const;

/** Provides all actions for the previews. Only one can run at a time on the whole page. */
export function usePreviewRequests({ load, merge, drop }: ReturnType<typeof usePreviewList>) {
  const { busy, run } = useRequest<keyof typeof FAILED>(FAILED);
  const [deleting, setDeleting] = useState<Preview | null>(null);
  /** The previews that the person is asked to delete. */
  const [purging, setPurging] = useState<Preview[]>([]);

  return {
    busy,
    deleting,
    setDeleting,
    purging,
    setPurging,
    open: ({ id }: Preview) => run('open', () => openPreviewExternally(id)),
    stop: ({ id }: Preview) =>
      run('stop', async () => {
        const stopped = await getApi()!.stopPreview(id);
        // The service's answer decides the new status, and with it whether the toast speaks of
        // archiving or stopping.
        merge(stopped);
        const archived = stopped.status === 'archived';
        showToast({ title: translate(archived ? 'preview.archivedToast' : 'preview.stoppedToast') });
      }),
    restart: ({ id }: Preview) =>
      run('restart', async () => {
        if (!(await requestPreviewRestart(id))) {
          return showToast({ tone: 'info', title: translate('preview.asked') });
        }
        showToast({ title: translate('preview.restored') });
        await load();
      }),
    share: ({ id, shares = [] }: Preview, lifetime: ShareLifetime) =>
      run('share', async () => {
        const share = await getApi()!.sharePreview(id, lifetime);
        // Merging replaces the whole `shares` array, so the earlier ones are included again. It
        // happens before copying, so the row counts the new link even if copying fails.
        merge({ id, shares: [share, ...shares] });
        await copyShareLink(share, shareExpiryText(share.expires_at));
      }),
    remove: ({ id }: Preview) =>
      run('delete', async () => {
        await getApi()!.deletePreview(id);
        // Reached only after a successful deletion. On failure the row and the question both stay.
        drop([id]);
        setDeleting(null);
        showToast({ title: translate('previews.deletedToast') });
      }),
    purge: (ended: Preview[]) =>
      run('purge', async () => {
        const ids = ended.map(({ id }) => id);
        // One failure must not hide the deletions that succeeded. Results keep the order of `ids`,
        // so if the second of three fails, the first and third are dropped and the second stays
        // listed.
        const results = await Promise.allSettled(ids.map((id) => getApi()!.deletePreview(id)));
        drop(ids.filter((_, i) => results[i]?.status === 'fulfilled'));
        setPurging([]);
        // `allSettled` doesn't reject, so `run` wouldn't notice a failure and it is reported here.
        // Only the first reason is shown, even if several failed.
        const failed = results.find((result) => result.status === 'rejected');
        if (failed) toastFailure('previews.deleteFailed', failed.reason);
        else showToast({ title: translate('previews.deletedN', { n: ids.length }) });
      }),
  };
}

export type PreviewRequests = ReturnType<typeof usePreviewRequests>;
