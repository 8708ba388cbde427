import { t } from '../../texts/t';
import type { TalkService } from './service';
import { shownView, talk, type Unsent } from './state';
import { draw, setView } from './view';

interface Failure {
  problem: string;
  /** As far as they were recognised. */
  words: string;
  service: TalkService;
  retry: () => void;
}

/** What was said stays where it can be tried again, until the person has dismissed it or speaks anew. */
export function keepUnsent({ problem, words, service, retry }: Failure, isCurrent: () => boolean): void {
  // Nothing is left of somebody who has signed out.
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

/** Those that the person sees now. */
export const seenUnsent = (): Unsent | undefined => talk.unsent.find(({ view }) => view === shownView());

export function forgetUnsent(gone: Unsent | undefined): void {
  talk.unsent = talk.unsent.filter((one) => one !== gone);
}
