/*
 * Connects the buttons of a preview to the service and keeps the loaded preview in step with the
 * results. Stopping, restarting and sharing go through one shared runner, while opening and
 * revoking handle their own failures. Changes are shown from the response first; sharing and a
 * completed restart then reload the preview.
 */
import { showToast } from 'bolm-ui/toast';
import type { ShareLifetime } from '@/lib/api/previews';
import type { PreviewShare } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { toastFailure, useRequest } from '@/ui/use-request';
import { copyShareLink } from './copy-share-link';
import { openPreviewExternally, requestPreviewRestart } from './preview-actions';
import { formatPreviewTime } from './preview-rules';
import type { PreviewView } from './use-preview';

/**
 * The keys are also the names that `busy` can take.
 */
const FAILED = {
  stop: 'preview.stopFailed',
  restart: 'preview.restartFailed',
  share: 'preview.shareFailed',
} as const;

/** Provides all actions for a preview. Only one of stopping, restarting and sharing can run at a time. */
export function usePreviewActions(id: string, { setLive, refresh }: PreviewView) {
  const { busy, run } = useRequest<keyof typeof FAILED>(FAILED);

  // Does nothing while no preview is loaded, and treats missing `shares` as an empty list.
  const changeShares = (change: (shares: PreviewShare[]) => PreviewShare[]) =>
    setLive((last) => last && { ...last, shares: change(last.shares ?? []) });

  const copyShare = (share: PreviewShare) => copyShareLink(share, formatPreviewTime(share.expires_at));

  return {
    busy,
    copyShare,
    open: () => openPreviewExternally(id).catch((failure) => toastFailure('preview.openFailed', failure)),
    stop: () =>
      run('stop', async () => {
        const stopped = await getApi()!.stopPreview(id);
        setLive(() => stopped);
        const archived = stopped.status === 'archived';
        showToast({ title: translate(archived ? 'preview.archivedToast' : 'preview.stoppedToast') });
      }),
    restart: () =>
      run('restart', async () => {
        // A falsy result means that nothing was restored yet, so neither the toast nor the reload
        // would fit.
        if (!(await requestPreviewRestart(id))) return;
        showToast({ title: translate('preview.restored') });
        await refresh();
      }),
    share: (lifetime: ShareLifetime) =>
      run('share', async () => {
        const share = await getApi()!.sharePreview(id, lifetime);
        // Added before copying, so the link is already listed if the copy fails.
        changeShares((shares) => [share, ...shares]);
        await copyShare(share);
        await refresh();
      }),
    revoke: async ({ id: shareId }: PreviewShare) => {
      try {
        await getApi()!.revokePreviewShare(id, shareId);
        // Runs only after the service has confirmed; on failure the link stays listed.
        changeShares((shares) => shares.filter((share) => share.id !== shareId));
        showToast({ title: translate('preview.revoked') });
      } catch (failure) {
        toastFailure('preview.revokeFailed', failure);
      }
    },
  };
}
