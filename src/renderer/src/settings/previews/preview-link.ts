import { showToast } from 'bolm-ui/toast';
import { ApiError } from '@/lib/api/api-error';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { getApi, getState } from '@/store/state';
import type { SessionPhase } from '@/store/types';
import { toastFailure } from '@/ui/use-request';
import '@/previews/texts';

const TOAST_MS = 9000;

interface PreviewLink {
  /** Identifies the preview by its host. */
  pv: string;
  /** A path within the preview. */
  to: string;
}

/** Returns the path, or "/" if a browser could take it for the address of another site. */
function safePreviewPath(path: string | null): string {
  const clean = (path ?? '').trim();
  // biome-ignore lint/suspicious/noControlCharactersInRegex: browsers remove these, which changes the path
  return /^\/(?!\/)/.test(clean) && !/[\\\u0000-\u001f\u007f]/.test(clean) ? clean : '/';
}

export function parsePreviewLink(text: string): PreviewLink | null {
  const match = /^zavi-bolm:\/\/preview\/open\/?(?:\?(.*))?$/i.exec(text.trim());
  if (!match) return null;
  const query = new URLSearchParams(match[1]);
  const pv = (query.get('pv') ?? '').trim().toLowerCase();
  return /^[a-z0-9]{8,32}$/.test(pv) ? { pv, to: safePreviewPath(query.get('to')) } : null;
}

/** The link waits here until the person is signed in. A newer link replaces it. */
let pending: PreviewLink | null = null;

const askToSignIn = () =>
  showToast({
    tone: 'info',
    title: translate('preview.link.signIn'),
    description: translate('preview.link.signInText'),
    duration: TOAST_MS,
  });

export async function openPreviewLink(link: PreviewLink): Promise<void> {
  const { phase } = getState();
  if (phase !== 'ready') {
    pending = link;
    if (phase === 'nosession') askToSignIn();
    return;
  }
  pending = null;
  try {
    openUrlExternally(await getApi()!.openPreviewByHost(link.pv, link.to));
  } catch (failure) {
    const status = failure instanceof ApiError ? failure.status : null;
    if (status === 401) {
      pending ??= link;
      askToSignIn();
    } else if (status === 403 || status === 404) {
      showToast({
        tone: 'error',
        title: translate('preview.link.noAccess'),
        description: translate('preview.link.noAccessText'),
        duration: TOAST_MS,
      });
    } else {
      toastFailure('preview.openFailed', failure);
    }
  }
}

/** Opens the waiting link once the person is signed in, or asks them to sign in. Call it after each change of phase. */
export function flushPreviewLink(phase: SessionPhase): void {
  if (!pending) return;
  if (phase === 'ready') void openPreviewLink(pending);
  else if (phase === 'nosession') askToSignIn();
}
