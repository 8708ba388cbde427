/*
 * Builds the actions for one message and shows each only where it applies. Copying the text is
 * offered in any case; the other items depend on the place, the kind of message, its run, its
 * chart and what the viewer may do. Copying and deleting go back to the caller through callbacks,
 * while threads, runs and the read state are handled through the store.
 */
import type { ChartFormat, ChartHandle } from 'bolm-ui/chart/chart';
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { RefObject } from 'react';
import type { Message } from '@/lib/records/messages';
import { type TextKey, translate } from '@/lib/texts/translate';
import { canDeleteMessage } from '@/rules/message-rules';
import { openRunPanel } from '@/store/agents/runs';
import { markThreadUnread } from '@/store/conversations/read-state';
import { openThread } from '@/store/conversations/threads';
import { canMarkUnread, isSetupActionMessage } from '@/store/message-facts';
import { toastFailure } from '@/ui/use-request';
import { useViewerContext } from '@/ui/viewer-context';

interface RowMenuItemsProps {
  message: Message;
  inThread: boolean;
  /** Set while the message shows a chart. */
  chart: RefObject<ChartHandle | null>;
  onCopy: () => void;
  onCopyMarkdown: () => void;
  /**
   * The row opens its delete dialog on this, so choosing the item doesn't delete anything yet.
   */
  onDelete: () => void;
}

/**
 * Checks the type because the value comes from the message's meta. An empty id becomes null as
 * well, which hides the run item and its separator.
 */
const runIdOf = ({ author, meta }: Message) =>
  author.type === 'agent' && typeof meta?.run_id === 'string' && meta.run_id ? meta.run_id : null;

/**
 * The menu item doesn't wait for the promise, so a failure has to be caught here. Otherwise it
 * would end as an unhandled rejection and the person would see nothing.
 */
async function markUnread(message: Message): Promise<void> {
  try {
    await markThreadUnread(message);
  } catch (failure) {
    toastFailure('threads.markUnreadFailed', failure);
  }
}

/**
 * The `Record` type makes the compiler ask for a text for each chart format. The order of the keys
 * is also the order of the export items in the menu.
 */
const EXPORTS: Record<ChartFormat, TextKey> = {
  png: 'chart.exportPng',
  svg: 'chart.exportSvg',
  csv: 'chart.exportCsv',
};

const ChartItems = ({ chart }: { chart: ChartHandle }) => (
  <>
    <MenuSeparator />
    <MenuItem icon="chart" onSelect={() => chart.toggleTable()}>
      {translate('chart.toggleView')}
    </MenuItem>
    {(Object.keys(EXPORTS) as ChartFormat[]).map((format) => (
      <MenuItem key={format} icon="download" onSelect={() => void chart.exportAs(format)}>
        {translate(EXPORTS[format])}
      </MenuItem>
    ))}
  </>
);

/** The actions for a message, both in its "More" menu and in its context menu. */
export function RowMenuItems(props: RowMenuItemsProps) {
  const { message, inThread, chart, onCopy, onCopyMarkdown, onDelete } = props;
  const viewer = useViewerContext();
  // A setup message keeps the copy, run and chart items, but loses replying, marking as unread and
  // deleting.
  const setup = isSetupActionMessage(message.author.type, message.meta);
  const canReply = !inThread && !setup;
  const runId = runIdOf(message);
  return (
    <>
      <MenuItem icon="copy" onSelect={onCopy}>
        {translate('d1.copyText')}
      </MenuItem>
      {message.content && (
        <MenuItem icon="code" onSelect={onCopyMarkdown}>
          {translate('d1.copyMarkdown')}
        </MenuItem>
      )}
      {(canReply || runId) && <MenuSeparator />}
      {canReply && (
        <MenuItem icon="thread" onSelect={() => void openThread(message)}>
          {translate('chat.replyInThread')}
        </MenuItem>
      )}
      {runId && (
        <MenuItem icon="history" onSelect={() => openRunPanel(runId)}>
          {translate('d1.runOpen')}
        </MenuItem>
      )}
      {chart.current && <ChartItems chart={chart.current} />}
      {!setup && canMarkUnread(message, viewer.userId) && (
        <>
          <MenuSeparator />
          <MenuItem icon="inbox" onSelect={() => void markUnread(message)}>
            {translate('threads.markUnread')}
          </MenuItem>
        </>
      )}
      {!setup && canDeleteMessage(message, viewer) && (
        <>
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={onDelete}>
            {translate('delete.action')}
          </MenuItem>
        </>
      )}
    </>
  );
}
