import { translate } from '@/lib/texts/translate';
import { SectionError } from '@/ui/section-states';
import { AgentPaneScroll, AgentPaneSkeleton } from '../column/pane';
import type { MailboxEditor } from './use-mailbox-editor';

/** In the place of mailboxes that aren't there yet, or can't be had. */
export const MailLoading = ({ editor: { loaded, loadError, reload } }: { editor: MailboxEditor }) => (
  <AgentPaneScroll>
    {loaded && loadError ? (
      <SectionError error={loadError} title={translate('mail.loadFailed')} onRetry={reload} />
    ) : (
      <AgentPaneSkeleton />
    )}
  </AgentPaneScroll>
);
