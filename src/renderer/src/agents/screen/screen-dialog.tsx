/*
 * Opens a dialog for one agent, asks the service for the state of its screen and shows the
 * matching content. The answer becomes a Shown value, whose kind selects a spinner, an
 * explanation, an error with a retry button or the live ScreenView. The live connection therefore
 * starts only after the status has arrived and says that the screen is enabled. The dialog also
 * decides whether Escape closes it or is left to the remote screen.
 */
import { Dialog } from 'bolm-ui/dialog';
import { EmptyState } from 'bolm-ui/empty-state';
import { ErrorState } from 'bolm-ui/error-state';
import { Icon } from 'bolm-ui/icon';
import { Spinner } from 'bolm-ui/spinner';
import { useState } from 'react';
import { ApiError } from '@/lib/api/api-error';
import type { ScreenStatus } from '@/lib/records/screen';
import { translate } from '@/lib/texts/translate';
import { getApi, useStore } from '@/store/state';
import { useLoad } from '@/ui/use-load';
import { markScreenMissing } from '../open-screen';
import { isLeaveKey } from './keys';
import { ScreenView } from './screen-view';
import './texts';
import './screen.css';

/**
 * The status and the error exist only in the kinds that need them, so the switch in content()
 * can't read them in a wrong case.
 */
type Shown =
  | { kind: 'loading' | 'disabled' | 'missing' }
  | { kind: 'ready'; status: ScreenStatus }
  | { kind: 'failed'; error: unknown };

/**
 * Turns failures into values instead of throwing, so the caller can simply show whatever comes
 * back.
 */
async function ask(agentId: string): Promise<Shown> {
  try {
    const status = await getApi()!.getScreen(agentId);
    return status.enabled ? { kind: 'ready', status } : { kind: 'disabled' };
  } catch (error) {
    // Only an API error that says the screen is missing counts as such. Everything else, such as a
    // network failure, can be retried.
    if (!(error instanceof ApiError && error.isMissing)) return { kind: 'failed', error };
    // Records the finding outside this dialog as well, through the module for opening screens.
    markScreenMissing();
    return { kind: 'missing' };
  }
}

/** Returns whether Escape is meant for the remote screen, because the person is controlling it. */
const belongsToScreen = (event: KeyboardEvent) =>
  !isLeaveKey(event) && document.activeElement?.matches('.screen-stage[data-mine]');

export function ScreenDialog({ agentId, onClose }: { agentId: string; onClose: () => void }) {
  const [shown, setShown] = useState<Shown>({ kind: 'loading' });
  // Kept here rather than in ScreenView, because the dialog's own size depends on it too.
  const [enlarged, setEnlarged] = useState(false);
  // The agent may be absent from the store, in which case a general name fills the texts.
  const known = useStore((state) => state.agents.find((agent) => agent.id === agentId)?.name);
  const name = known ?? translate('screen.agentFallback');

  const { load } = useLoad(agentId, async (isLatest) => {
    setShown({ kind: 'loading' });
    const next = await ask(agentId);
    // An answer that arrives after a newer load has begun is dropped, so it can't overwrite the
    // newer result.
    if (isLatest()) setShown(next);
  });

  const content = () => {
    switch (shown.kind) {
      case 'loading':
        return (
          <div className="screen-loading" role="status">
            <Spinner size={22} label="" />
            <p>{translate('screen.connecting')}</p>
          </div>
        );
      case 'disabled':
        return (
          <EmptyState icon={<Icon name="monitor" size={20} />} title={translate('screen.disabled', { name })}>
            {translate('screen.disabledHint')}
          </EmptyState>
        );
      case 'missing':
        return (
          <EmptyState kind="unavailable" icon="monitor" title={translate('state.screenMissingTitle')}>
            {translate('screen.missing')}
          </EmptyState>
        );
      case 'failed':
        return (
          <ErrorState
            error={shown.error}
            retryLabel={translate('screen.retry')}
            onRetry={() => void load()}
          />
        );
      case 'ready':
        return (
          <ScreenView
            agentId={agentId}
            agentName={name}
            status={shown.status}
            enlarged={enlarged}
            onToggleSize={() => setEnlarged(!enlarged)}
          />
        );
    }
  };
  return (
    <Dialog
      title={translate('screen.title', { name })}
      size={enlarged ? 'full' : 'xl'}
      quietFocus
      onClose={onClose}
      onEscapeKeyDown={(event) => {
        // Cancelling the event keeps the dialog open while the person controls the focused screen.
        // Shift+Escape isn't cancelled and still closes it.
        if (belongsToScreen(event)) event.preventDefault();
      }}
    >
      {content()}
    </Dialog>
  );
}
