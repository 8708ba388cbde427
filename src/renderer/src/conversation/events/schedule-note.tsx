/*
 * Renders the instruction of a schedule or reminder as a message row with replies, actions and a
 * delete dialog. The actions are mounted only once the pointer or focus has reached the row, so
 * untouched rows don't render them. The actions report the open state of their menu back to this
 * component. The menu's delete item only sets a flag, and the row itself renders the dialog, which
 * therefore doesn't depend on the menu staying open.
 */
import { Icon } from 'bolm-ui/icon';
import { MenuItem } from 'bolm-ui/menu';
import { useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { canDeleteMessage } from '@/rules/message-rules';
import { useStore } from '@/store/state';
import { stripSchedulePrefix } from '@/triggers/schedule-prefix';
import { DeleteMessageDialog } from '@/ui/delete-dialogs';
import { useViewerContext } from '@/ui/viewer-context';
import { MessageText } from '../body/message-text';
import { BoardLine } from '../message/board-line';
import { SpokenTime } from '../message/message-author';
import type { MessageRowProps } from '../message/message-row-props';
import { Replies } from '../message/replies';
import { RowActions } from '../message/row-actions';
import { useFreshHighlight } from '../message/use-fresh-highlight';
import { useLingeringFlag } from '../message/use-lingering-flag';

/** Shows what an agent was told to do by a schedule or reminder. */
export function ScheduleNote(props: MessageRowProps & { kind: 'schedule' | 'reminder' }) {
  const { message, inThread, openedAt, kind } = props;
  const row = useRef<HTMLDivElement>(null);
  // `row` is null until the element is mounted, so the hook can't use it during the first render.
  const fresh = useFreshHighlight(message, openedAt, row);
  const viewer = useViewerContext();
  // Undefined without a profile. `data-mentioned` is then left out, even if the message mentions
  // somebody.
  const myId = useStore((state) => state.profile?.user.id);
  // Turns true once and is never reset, so the actions stay mounted after the pointer leaves.
  const [touched, setTouched] = useState(false);
  const [menuOpen, setMenuOpen] = useState(false);
  const [deleting, setDeleting] = useState(false);
  // Sets `data-menu-open` and, along with `touched`, decides whether the actions are mounted.
  // `menuOpen` itself does neither.
  const lingering = useLingeringFlag(menuOpen);
  // Can be absent or of another type: the header shows it only if it is a non-empty string.
  const meantFor = message.meta?.not_member_of;
  // After the first touch the handlers are undefined, so later pointer entries and focus changes
  // set no state.
  const touch = touched ? undefined : () => setTouched(true);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its actions are buttons of their own
    <div
      ref={row}
      id={`msg-${message.id}`}
      className="msg msg-schedule"
      data-hoverbar-row
      data-last={props.last || undefined}
      data-mentioned={(myId && message.mentions?.includes(myId)) || undefined}
      data-fresh={fresh}
      data-menu-open={lingering || undefined}
      onPointerEnter={touch}
      onFocus={touch}
    >
      <SpokenTime at={message.created_at} />
      <div className="msg-schedule-card">
        <header>
          <Icon name={kind === 'reminder' ? 'bell' : 'clock'} size={14} />
          <b>{translate(kind === 'reminder' ? 'trigger.reminder' : 'run.source.schedule')}</b>
          {typeof meantFor === 'string' && meantFor && (
            <span>· {translate('trigger.meantFor', { channel: meantFor })}</span>
          )}
        </header>
        <div className="msg-schedule-text">
          <MessageText message={message} text={stripSchedulePrefix(kind, message.content, message.meta)} />
        </div>
      </div>
      <BoardLine message={message} />
      <div className="msg-foot">{!inThread && <Replies message={message} />}</div>
      {(touched || lingering) && (
        <RowActions
          message={message}
          mine={false}
          inThread={inThread}
          menuOpen={menuOpen}
          onMenu={setMenuOpen}
          menu={
            canDeleteMessage(message, viewer) && (
              <MenuItem icon="trash" tone="danger" onSelect={() => setDeleting(true)}>
                {translate('delete.action')}
              </MenuItem>
            )
          }
        />
      )}
      {deleting && <DeleteMessageDialog m={message} onClose={() => setDeleting(false)} />}
    </div>
  );
}
