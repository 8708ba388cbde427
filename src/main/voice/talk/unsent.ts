import { t } from '../../texts/t';
import type { TalkService } from './service';
import { shownView, talk, type Unsent } from './state';
import { draw, setView } from './view';

interface Failure {
  problem: string;
  /** The words that were recognised before the failure; may be empty. */
  words: string;
  service: TalkService;
  retry: () => void;
}

/** Keeps a message that couldn't be sent, so that the person can retry until they discard it or speak again. */
export function keepUnsent({ problem, words, service, retry }: Failure, isCurrent: () => boolean): void {
  // A message of a person who has signed out is dropped.
  if (service.isOver) return;
  const actions = [
    ...(words ? [{ id: 'copy', label: t('menu.copy') }] : []),
    { id: 'retry', label: t('talk.retry') },
  ];
  const text = words ? t('talk.unsent', { problem, words }) : problem;
  const view = { state: 'error' as const, error: { text, actions, close: t('talk.discard') } };
  talk.unsent = [...talk.unsent, { view, words, retry }];
  if (isCurrent()) setView(view);
  else draw();
}

/** Returns the unsent message that the person sees now. */
export const seenUnsent = (): Unsent | undefined => talk.unsent.find(({ view }) => view === shownView());

export function forgetUnsent(gone: Unsent | undefined): void {
  talk.unsent = talk.unsent.filter((one) => one !== gone);
}
