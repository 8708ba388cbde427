import { showToast } from 'bolm-ui/toast';
import type { PreviewShare } from '@/lib/records/previews';
import { translate } from '@/lib/texts/translate';
import { toastUncopied } from '@/ui/toast-uncopied';

/** Copies a share link and reports whether that worked. `when` says how long the link is valid. */
export async function copyShareLink({ url }: PreviewShare, when: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(url);
  } catch {
    return toastUncopied(url);
  }
  showToast({
    title: translate('preview.shareCreated'),
    description: translate('preview.validUntil', { when }),
  });
}
