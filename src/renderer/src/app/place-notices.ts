import { showToast } from 'bolm-ui/toast';
import { onPageEvent } from '@/lib/page-events';
import { translate } from '@/lib/texts/translate';
import { switchContext } from '@/store/session/orgs';
import { getState } from '@/store/state';
import { errorText } from '@/ui/errors';
import { leaveSettings } from '@/ui/leave-settings';
import { offerCopy } from '@/ui/offer-copy';
import { findAgent } from '@/ui/people';
import './place-notice-texts';

/** How long a notice is shown, in ms. The person needs time to notice it and to decide whether to use its button. */
const duration = 20_000;

const composersOf = (channelId: string) => {
  const id = CSS.escape(channelId);
  return `.composer:is([data-place="${id}"],[data-place^="${id}:"])`;
};

/** Offers to copy what the person has written, because the text would be lost with its conversation. */
function copyWritten(composers: string, unsent: string[] = []) {
  const fields = document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(
    `.chat:has(${composers}) :is(.composer textarea, .bw-question-own input, .tile-card .bw-input)`,
  );
  const texts = [...unsent, ...Array.from(fields, ({ value }) => value)].map((text) => text.trim());
  return offerCopy(texts.filter(Boolean).join('\n\n'));
}

const unsentIn = (channelId: string) =>
  getState().pending.flatMap((entry) => (entry.channelId === channelId ? entry.content : []));

/** Shows notices about conversations that are gone or can't be opened, and about lost and new organisations. */
export function showPlaceNotices(): void {
  onPageEvent('bolm-channel-gone', ({ id, kind, name }) =>
    showToast({
      tone: 'info',
      title: translate('moves.gone', { name: kind === 'channel' ? `#${name}` : name }),
      duration,
      action: copyWritten(composersOf(id), unsentIn(id)),
    }),
  );
  onPageEvent('bolm-dm-failed', ({ agentId, failure }) => {
    // Undefined if the agent has been deleted in the meantime.
    const name = findAgent(getState().agents, agentId)?.name;
    showToast({
      tone: 'error',
      title: name ? translate('moves.dmFailed', { name }) : translate('moves.dmFailedNameless'),
      description: errorText(failure),
    });
  });
  onPageEvent('bolm-org-lost', ({ name }) =>
    showToast({
      tone: 'info',
      title: name ? translate('moves.orgLost', { name }) : translate('moves.lastOrgLost'),
      duration,
      action: copyWritten('.composer'),
    }),
  );
  onPageEvent('bolm-org-ready', ({ id, name }) =>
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
