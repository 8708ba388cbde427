/*
 * Renders an ordinary message as a row: author, tags, body, delivery and footer, with the actions
 * and menus around them. The message first goes through `withoutOwnNotes`, and the rest of the
 * component works on that result. The look then decides the row's side, its tint and which footer
 * parts appear. Local state tracks which menu or dialog is open. The hover bar and the context
 * menu share one set of items, while a term selected in the person's own message opens the term
 * menu instead.
 */
import type { ChartHandle } from 'bolm-ui/chart/chart';
import { DeliveryNote, readDelivery } from 'bolm-ui/chat/delivery';
import { MenuAt } from 'bolm-ui/menu';
import { showToast } from 'bolm-ui/toast';
import { useCopied } from 'bolm-ui/tools/use-copied';
import { type CSSProperties, type MouseEvent, useMemo, useRef, useState } from 'react';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { isSetupActionMessage } from '@/store/message-facts';
import { useStore } from '@/store/state';
import { hasTriggerMeta } from '@/triggers/trigger';
import { agentColor } from '@/ui/agent-color';
import { DeleteMessageDialog } from '@/ui/delete-dialogs';
import { useKnownAgents } from '@/ui/known-agents';
import { withoutOwnNotes } from '../body/agent-text';
import { MessageBody } from '../body/message-body';
import { messageClipboardContent } from '../body/message-clipboard-content';
import { BoardLine } from './board-line';
import { MessageAuthor, SpokenAuthor } from './message-author';
import type { MessageRowProps, RowLook } from './message-row-props';
import { MessageTags, relayRecipients } from './message-tags';
import { Replies } from './replies';
import { RowActions } from './row-actions';
import { RowMenuItems } from './row-menu';
import { RunSummaryButton } from './run-summary-button';
import { selectedTerm, TermMenu, type TermPoint } from './term-menu';
import { TriggerHeader } from './trigger-header';
import { useFreshHighlight } from './use-fresh-highlight';
import { useLingeringFlag } from './use-lingering-flag';
import { useMessageMarks } from './use-message-marks';

/** Elements that keep the system's context menu, which can copy addresses, pictures and selections. */
const KEEPS_SYSTEM_MENU =
  'a, input, textarea, [contenteditable=""], [contenteditable="true"], [data-message-attachments]';

/**
 * Gives neither pair look, so a list that wants those has to pass `look` itself. System messages
 * count as 'agent' here. While the profile is missing, `myId` is undefined and the person's own
 * messages look like another human's.
 */
function defaultLook({ author }: Message, myId: string | undefined): RowLook {
  if (author.type !== 'user') return 'agent';
  return author.id === myId ? 'mine' : 'human';
}

export function NormalMessage(props: MessageRowProps) {
  const { channel, inThread, openedAt, grouped, last, foot, status } = props;
  // The memo keeps one object for as long as the prop is the same, so the hooks and children below
  // don't get a new message on each render.
  const message = useMemo(() => withoutOwnNotes(props.message), [props.message]);
  const row = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const chart = useRef<ChartHandle>(null);
  const orgId = useStore((state) => state.contextOrgId);
  const myId = useStore((state) => state.profile?.user.id);
  const { byId } = useKnownAgents();
  const fresh = useFreshHighlight(message, openedAt, row);
  const [copied, copy] = useCopied(() => showToast({ title: translate('d1.copyFailed'), tone: 'error' }));
  const [touched, setTouched] = useState(false);
  const [moreOpen, setMoreOpen] = useState(false);
  const [menuAt, setMenuAt] = useState<{ x: number; y: number } | null>(null);
  const [termAt, setTermAt] = useState<TermPoint | null>(null);
  const [deleting, setDeleting] = useState(false);
  // One flag for all three menus. It marks the row and keeps the actions rendered even while
  // `touched` is false.
  const menuOpen = useLingeringFlag(moreOpen || menuAt !== null || termAt !== null);

  const isOwn = message.author.type === 'user' && message.author.id === myId;
  const marks = useMessageMarks(message, isOwn, row);

  const look = props.look ?? defaultLook(message, myId);
  // This is about the side, not the author: a `pairR` row sits on the person's side too. Use
  // `isOwn` where authorship counts.
  const mine = look === 'mine' || look === 'pairR';
  // Stays null for agents and system messages. A `pairR` row from an agent therefore fails `mine
  // && delivery` below and gets the board line instead of the delivery note.
  const delivery = message.author.type === 'user' ? readDelivery(message.meta?.delivery) : null;
  const setup = isSetupActionMessage(message.author.type, message.meta);
  // Null and an empty list mean different things. In a channel, an agent's message with hop 1 and
  // no known mention gives an empty list, which is truthy and still sets `data-relay`; null leaves
  // it out.
  const recipients = inThread ? null : relayRecipients(message, channel.kind, byId);
  const mentioned = myId !== undefined && Boolean(message.mentions?.includes(myId));
  const paired = look === 'pairL' || look === 'pairR';
  const tint = paired ? agentColor(byId.get(message.author.id ?? ''), message.author.id) : undefined;

  const copyText = () => {
    // The body's element is rendered in every case, and copying starts from a click, so the ref is
    // filled by then.
    const { text, html } = messageClipboardContent(message, body.current!);
    copy(text, html);
  };
  const onContextMenu = (event: MouseEvent) => {
    const target = event.target as Element;
    // React passes events up the component tree even through portals, so an event can arrive here
    // from an element that lies outside the row's DOM.
    const inside = row.current?.contains(target);
    if (setup || event.defaultPrevented || !inside || target.closest(KEEPS_SYSTEM_MENU)) return;
    // Terms are offered only on the person's own messages and within an organisation. Otherwise a
    // selection falls through to the next check.
    const term = isOwn && orgId ? selectedTerm(body.current) : null;
    // A selection that yields no term keeps the system's menu, where it can be copied. This has to
    // come before `preventDefault`, which suppresses that menu.
    if (!term && getSelection()?.toString()) return;
    event.preventDefault();
    const box = target.getBoundingClientRect();
    // The menu key reports no coordinates.
    const byKey = event.clientX === 0 && event.clientY === 0;
    // With the menu key, an element whose corner is at 200, 300 puts the menu at 216, 316. Without
    // this case the menu would open in the window's corner.
    const point = byKey ? { x: box.left + 16, y: box.top + 16 } : { x: event.clientX, y: event.clientY };
    if (term) setTermAt({ ...point, term });
    else setMenuAt(point);
  };
  const items = (
    <RowMenuItems
      message={message}
      inThread={inThread}
      chart={chart}
      onCopy={copyText}
      onCopyMarkdown={() => copy(message.content)}
      onDelete={() => setDeleting(true)}
    />
  );
  // The first hover or focus is enough: nothing sets `touched` back to false, so the handlers are
  // dropped and the actions stay rendered.
  const touch = touched ? undefined : () => setTouched(true);
  // A row with this header leaves out the board line below the body.
  const headed = !props.small && !props.hideTrigger && hasTriggerMeta(message.meta);
  const answered = !inThread && Boolean(message.reply_count);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its actions are buttons of their own
    <div
      ref={row}
      id={`msg-${message.id}`}
      className="msg"
      data-hoverbar-row
      data-look={look}
      data-grouped={grouped || undefined}
      data-last={last || undefined}
      data-mentioned={mentioned || undefined}
      data-files={message.attachments?.length ? true : undefined}
      data-relay={recipients ? true : undefined}
      data-fresh={fresh}
      data-pending={delivery?.pending || undefined}
      data-menu-open={menuOpen || undefined}
      style={tint ? ({ '--tint': tint } as CSSProperties) : undefined}
      onPointerEnter={touch}
      onFocus={touch}
      onContextMenu={onContextMenu}
    >
      <SpokenAuthor message={message} own={isOwn} />
      {headed && <TriggerHeader message={message} />}
      {!grouped && (
        <MessageTags message={message} recipients={recipients} inThread={inThread} delivery={delivery} />
      )}
      <div ref={body} className="msg-body">
        <MessageBody
          message={message}
          marks={marks}
          answeredInChat={props.answeredInChat ?? false}
          chart={chart}
        />
      </div>
      {mine && delivery ? (
        <DeliveryNote
          delivery={delivery}
          nameOf={(id) => byId.get(id)?.name ?? '…'}
          runtimeOf={(id) => byId.get(id)?.runtime}
        />
      ) : (
        !headed && <BoardLine message={message} />
      )}
      <div className="msg-foot">
        {last && foot && look !== 'mine' && <MessageAuthor author={message.author} look={look} />}
        {(look === 'agent' || paired) && <RunSummaryButton message={message} />}
        {answered && <Replies message={message} />}
        {look === 'mine' && status && !delivery?.pending && (
          <span className="msg-status">{translate('d1.delivered')}</span>
        )}
      </div>
      {(touched || menuOpen) && (
        <RowActions
          message={message}
          mine={mine}
          inThread={inThread}
          copied={copied}
          onCopy={copyText}
          menuOpen={moreOpen}
          onMenu={setMoreOpen}
          menu={!setup && items}
        />
      )}
      {touched && (
        <span className="bw-sr" role="status">
          {copied && translate('d1.copied')}
        </span>
      )}
      {menuAt && (
        <MenuAt {...menuAt} label={translate('delete.more')} onClose={() => setMenuAt(null)}>
          {items}
        </MenuAt>
      )}
      {termAt && (
        <TermMenu {...termAt} text={message.content} onCopy={copy} onClose={() => setTermAt(null)} />
      )}
      {deleting && <DeleteMessageDialog m={message} onClose={() => setDeleting(false)} />}
    </div>
  );
}
