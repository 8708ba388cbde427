import { showToast } from 'bolm-ui/toast';
import { useEffect } from 'react';
import { translate } from '@/lib/texts/translate';
import { useSessionEnded } from '@/store/session/session-end';
import { signInAgain } from '@/ui/section-states';

/** The longest time that a timer can wait. The sign-out removes the notice. */
const duration = 2 ** 31 - 1;

const offerSignIn = (): void =>
  showToast({
    tone: 'error',
    title: translate('error.auth'),
    duration,
    action: {
      label: translate('error.authAction'),
      onClick: () => {
        // The notice stays, because the person may decide to keep their edits for now.
        offerSignIn();
        signInAgain();
      },
    },
  });

/** Shows that the session has ended, while unsaved edits keep the page open. */
export function useSessionEndNotice(): void {
  const ended = useSessionEnded();
  useEffect(() => {
    if (ended) offerSignIn();
  }, [ended]);
}
