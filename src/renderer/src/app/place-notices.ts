import { showToast } from 'bolm-ui/toast';
import { findDraftsIn } from '@/composer/drafts';
import { onPageEvent } from '@/lib/page-events';
import { translate } from '@/lib/texts/translate';
import { currentPersonId } from '@/store/place/context';
import { switchContext } from '@/store/session/orgs';
import { getState } from '@/store/state';
import { errorText } from '@/ui/errors';
import { leaveSettings } from '@/ui/leave-settings';
import { offerCopy } from '@/ui/offer-copy';
import { findAgent } from '@/ui/people';
import './place-notice-texts';

/**
 * How long a notice without an unsent text is shown, in ms. The person needs time to notice it and to decide whether to
 * use its button.
 */
const duration = 20_000;

const joined = (texts: string[]): string =>
  texts
    .map((text) => text.trim())
    .filter(Boolean)
    .join('\n\n');

const composersOf = (channelId: string) => {
  const id = CSS.escape(channelId);
  return `.composer:is([data-place="${id}"],[data-place^="${id}:"])`;
};

/** Returns the texts in these composers and in the questions and tiles beside them. */
function writtenIn(composers: string): string[] {
  const fields = document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(
    `${composers} textarea, .chat:has(${composers}) :is(.bw-question-own input, .tile-card .bw-input)`,
  );
  return Array.from(fields, ({ value }) => value);
}

/** Returns what the person has written in a channel and its threads but not sent. */
function unsentIn(channelId: string): string {
  const composers = composersOf(channelId);
  const sends = getState().pending.filter((entry) => entry.channelId === channelId);
  const drafts = findDraftsIn(currentPersonId() ?? '', channelId);
  // The stored text of an open composer may be outdated.
  for (const { dataset } of document.querySelectorAll<HTMLElement>(composers)) drafts.delete(dataset.place!);
  return joined([...sends.map(({ content }) => content), ...drafts.values(), ...writtenIn(composers)]);
}

/** Shows a notice that a channel or organisation is gone. If it offers an unsent text, it stays until it is closed. */
function showLoss(title: string, text: string): void {
  showToast({
    tone: 'info',
    title,
    duration: text ? Number.POSITIVE_INFINITY : duration,
    action: offerCopy(text),
  });
}

/** Shows notices about conversations that are gone or can't be opened, and about lost and new organisations. */
export function showPlaceNotices(): void {
  onPageEvent('bolm-channels-gone', ({ gone, open }) => {
    const texts = gone.map(({ id }) => unsentIn(id));
    const named = gone.filter((channel, index) => texts[index] || open.includes(channel));
    if (named.length === 0) return;
    const names = named.map(({ kind, name }) => (kind === 'channel' ? `#${name}` : name));
    showLoss(translate('moves.gone', { n: names.length, names: names.join(', ') }), joined(texts));
  });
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
    showLoss(
      name ? translate('moves.orgLost', { name }) : translate('moves.lastOrgLost'),
      joined(writtenIn('.composer')),
    ),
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
