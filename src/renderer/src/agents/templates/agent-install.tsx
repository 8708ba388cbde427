/*
 * Turns the pending template's state into one of four dialogs: the install form, a load failure, a
 * notice that the template is gone, or a waiting message. Nothing shows until the workspace is
 * ready, except for a template whose agent was already added. Closing any of them clears the
 * pending template, which also unmounts this view.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Spinner } from 'bolm-ui/spinner';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { ErrorBanner } from '@/ui/error-banner';
import { AgentInstallDialog } from './agent-install-dialog';
import { clearPendingTemplate, reloadPendingTemplate, usePendingTemplate } from './pending-template';
import './texts';

/** Offers to add an agent from a template that was opened by a link or in the gallery. Waits for the workspace. */
export function AgentInstall() {
  const pending = usePendingTemplate();
  const ready = useStore((state) => state.phase === 'ready' && !state.loading && state.profile !== null);
  // Keep showing the added agent while the workspace switches to its organisation.
  if (!pending || (!ready && !pending.done)) return null;

  const { slug, template, done, failed, missing } = pending;
  // A loaded template wins over the other flags. The slug as key remounts the dialog for another
  // template, so choices, errors and lost attempts don't carry over.
  if (template) {
    return (
      <AgentInstallDialog key={slug} template={template} installed={done} onClose={clearPendingTemplate} />
    );
  }
  const frame = (title: string, children: ReactNode, footer: ReactNode) => (
    <Dialog size="sm" title={title} onClose={clearPendingTemplate} footer={footer} quietFocus>
      {children}
    </Dialog>
  );
  // The retry writes a fresh loading state without the failed flag, so the waiting message
  // replaces this one.
  if (failed) {
    return frame(
      translate('agentInstall.loadFailed'),
      <ErrorBanner>{translate('error.network')}</ErrorBanner>,
      <>
        <Button variant="ghost" onClick={clearPendingTemplate}>
          {translate('close')}
        </Button>
        <Button variant="primary" onClick={() => void reloadPendingTemplate()}>
          {translate('retry')}
        </Button>
      </>,
    );
  }
  // Set when the service answered that there is no such template, so no retry is offered.
  if (missing) {
    return frame(
      translate('agentInstall.goneTitle'),
      translate('agentInstall.gone'),
      <Button variant="primary" onClick={clearPendingTemplate}>
        {translate('close')}
      </Button>,
    );
  }
  // Also covers a template whose loading hasn't started yet.
  return frame(
    translate('agentInstall.title'),
    <p className="install-wait" role="status">
      <Spinner size={14} label="" /> {translate('agentInstall.loading')}
    </p>,
    <Button variant="ghost" onClick={clearPendingTemplate}>
      {translate('cancel')}
    </Button>,
  );
}
