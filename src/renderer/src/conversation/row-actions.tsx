import { HoverAction, HoverBar } from 'bolm-ui/chat/hover-bar';
import { Menu } from 'bolm-ui/menu';
import type { ReactNode } from 'react';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { isSetupActionMessage } from '@/store/message-facts';
import { openThread } from '@/store/threads';
import { formatClock, formatDayTime } from '@/ui/dates';

export interface RowActionsProps {
  message: Message;
  /** The row stands on the person's side. */
  mine: boolean;
  inThread: boolean;
  status?: ReactNode;
  /** Nobody has pointed at the row yet: only what always shows is drawn. */
  idle: boolean;
  copied?: boolean;
  /** Left out where there is nothing to copy. */
  onCopy?: () => void;
  menuOpen: boolean;
  onMenu: (open: boolean) => void;
  /** The items of "More"; without them there is none. */
  menu?: ReactNode;
}

/** Time and actions of a message. */
export function RowActions(props: RowActionsProps) {
  const { message, mine, inThread, status, idle, copied, onCopy, menuOpen, onMenu, menu } = props;
  if (idle) return status ? <HoverBar label={translate('d1.actions')} mine={mine} status={status} /> : null;
  const setup = isSetupActionMessage(message.author.type, message.meta);
  return (
    <HoverBar
      label={translate('d1.actions')}
      mine={mine}
      status={status}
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
  );
}
