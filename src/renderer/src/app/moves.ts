import { showToast } from 'bolm-ui/toast';
import { onNews } from '@/lib/live-news';
import { translate } from '@/lib/texts/translate';
import { switchContext } from '@/store/orgs';
import { leaveSettings } from '@/ui/leave-settings';
import { toastUncopied } from '@/ui/toast-uncopied';
import './moves-texts';

/** Whoever looks up later wants to know as well, and may have to decide. */
const duration = 20_000;

/** What the person was writing there would go with the channel: they can take it along. */
function copyWritten(channelId: string) {
  const id = CSS.escape(channelId);
  const fields = document.querySelectorAll<HTMLTextAreaElement>(
    `.composer:is([data-place="${id}"],[data-place^="${id}:"]) textarea`,
  );
  const text = Array.from(fields, ({ value }) => value.trim())
    .filter(Boolean)
    .join('\n\n');
  if (!text) return undefined;
  const copy = () => navigator.clipboard.writeText(text).catch(() => toastUncopied(text));
  return { label: translate('moves.copy'), onClick: () => void copy() };
}

/** Says why one is suddenly elsewhere, and offers the way to what came while one was busy. */
export function tellOfMoves(): void {
  onNews('bolm-channel-gone', ({ id, kind, name }) =>
    showToast({
      tone: 'info',
      title: translate('moves.gone', { name: kind === 'channel' ? `#${name}` : name }),
      duration,
      action: copyWritten(id),
    }),
  );
  onNews('bolm-org-lost', ({ name }) =>
    showToast({
      tone: 'info',
      title: name ? translate('moves.orgLost', { name }) : translate('moves.lastOrgLost'),
      duration,
    }),
  );
  onNews('bolm-org-ready', ({ id, name }) =>
    showToast({
      title: translate('moves.orgReady', { name }),
      duration,
      action: {
        label: translate('moves.goThere'),
        onClick: () => leaveSettings(() => void switchContext(id)),
      },
    }),
  );
}
