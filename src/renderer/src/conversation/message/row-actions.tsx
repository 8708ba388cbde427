import { HoverAction, HoverBar } from 'bolm-ui/chat/hover-bar';
import { Menu } from 'bolm-ui/menu';
import type { ReactNode } from 'react';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { openThread } from '@/store/conversations/threads';
import { isSetupActionMessage } from '@/store/message-facts';
import { formatClock, formatDayTime } from '@/ui/dates';

interface RowActionsProps {
  message: Message;
  /** Whether the row is on the person's side. */
  mine: boolean;
  inThread: boolean;
  copied?: boolean;
  /** Missing if there is nothing to copy. */
  onCopy?: () => void;
  menuOpen: boolean;
  onMenu: (open: boolean) => void;
  /** The items of the "More" menu, which is left out without them. */
  menu?: ReactNode;
}

/** Shows a message's time and actions at its upper corner. Rendered only once the row has been hovered or focused. */
export function RowActions(props: RowActionsProps) {
  const { message, mine, inThread, copied, onCopy, menuOpen, onMenu, menu } = props;
  const setup = isSetupActionMessage(message.author.type, message.meta);
  return (
    <div className="msg-tools">
      <HoverBar
        label={translate('d1.actions')}
        time={formatClock(message.created_at)}
        title={formatDayTime(message.created_at)}
      >
        {onCopy && (
          <HoverAction
            icon={copied ? 'check' : 'copy'}
            label={translate(copied ? 'd1.copied' : 'd1.copy')}
            onClick={onCopy}
          />
        )}
        {!inThread && (
          <HoverAction
            icon="thread"
            label={translate('chat.replyInThread')}
            tip={setup ? translate('d1.setupNoThread') : undefined}
            blocked={setup}
            onClick={() => !setup && void openThread(message)}
          />
        )}
        {menu && (
          <Menu
            trigger={<HoverAction icon="more" label={translate('delete.more')} />}
            open={menuOpen}
            onOpenChange={onMenu}
            side="top"
            align={mine ? 'end' : 'start'}
          >
            {menu}
          </Menu>
        )}
      </HoverBar>
    </div>
  );
}
