import { translate } from '@/lib/texts/translate';
import { SectionError } from '@/ui/section-states';
import { AgentPaneScroll, AgentPaneSkeleton } from '../column/pane';
import type { MailboxEditor } from './use-mailbox-editor';

/** Shown instead of the mailboxes while they load, or if that failed. */
export const MailLoading = ({ editor: { loaded, loadError, reload } }: { editor: MailboxEditor }) => (
  <AgentPaneScroll>
    {loaded && loadError ? (
      <SectionError error={loadError} title={translate('mail.loadFailed')} onRetry={reload} />
    ) : (
      <AgentPaneSkeleton />
    )}
  </AgentPaneScroll>
);
