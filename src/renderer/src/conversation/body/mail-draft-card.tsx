/*
 * Shows an agent's email draft, which the person can send or discard. Sending takes two steps: the
 * first click stores a string of the draft's content and opens a confirmation, and confirming
 * reloads the message and compares that content before the request goes out. If the draft changes
 * while the confirmation is open, the confirmation closes and a notice appears. Only the running
 * request, its failure and the confirmation are local state of the card; the rest follows the
 * draft that is passed in, so a decision made elsewhere shows as soon as the draft is updated.
 */
import { markCharacters } from '@shared/mark-characters';
import { StatusChip } from 'bolm-ui/badge';
import { ExpandToggle } from 'bolm-ui/chat/expand-toggle';
import { MessageCard } from 'bolm-ui/chat/message-card';
import { useTextLimit } from 'bolm-ui/chat/text-limit';
import { ConsentButton } from 'bolm-ui/consent-button';
import { isRecord, isText, textOf } from 'bolm-ui/fields';
import { Icon } from 'bolm-ui/icon';
import { Spinner } from 'bolm-ui/spinner';
import { useState } from 'react';
import type { MailDraft } from '@/lib/api/mail';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { finishAtQuit } from '@/store/sending/finish-at-quit';
import { decideOn, reloadMessage } from '@/store/sending/questions';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { formatClock } from '@/ui/dates';
import { useDialogError } from '@/ui/use-dialog-error';
import { type OutcomeProps, useOutcomeFocus } from './use-outcome-focus';

const DRAFT_LINES = 12;
const STATUSES = ['pending', 'sending', 'sent', 'discarded'] as const;

/**
 * Sending counts as open, so the buttons and the confirmation stay in place until the outcome is
 * known.
 */
const isOpen = (status: MailDraft['status']) => status === 'pending' || status === 'sending';

/**
 * Turns untyped metadata into a draft, or returns null if it is no record or has no id. Entries of
 * the address lists that aren't text are dropped, a missing list becomes an empty one, and an
 * unknown status becomes “pending”. For example, a “cc” that is missing and a status of “queued”
 * give an empty list and “pending”.
 */
export function readMailDraft(value: unknown): MailDraft | null {
  if (!isRecord(value) || !textOf(value.id)) return null;
  const addresses = (list: unknown) => (Array.isArray(list) ? list.filter(isText) : []);
  return {
    id: textOf(value.id),
    kind: textOf(value.kind),
    from: textOf(value.from),
    from_name: textOf(value.from_name),
    to: addresses(value.to),
    cc: addresses(value.cc),
    subject: textOf(value.subject),
    text: textOf(value.text),
    status: STATUSES.find((status) => status === value.status) ?? 'pending',
    error: textOf(value.error),
    decided_at: textOf(value.decided_at),
  };
}

/** Returns equal strings for two drafts that would send the same email. */
const contentOf = ({ from_name, from, to, cc, subject, text }: MailDraft): string =>
  JSON.stringify([from_name, from, to, cc, subject, text]);

/** Isolates an address, because a direction mark in the text before it could reverse its letters. */
const isolated = (address: string): string => `\u2068${address}\u2069`;

interface DraftStatusProps {
  status: MailDraft['status'];
  at: MailDraft['decided_at'];
  outcome: OutcomeProps;
}

function DraftStatus({ status, at, outcome }: DraftStatusProps) {
  if (status === 'pending') return null;
  if (status === 'sending') {
    return (
      <StatusChip>
        <Spinner size={12} label="" /> {translate('draft.sending')}
      </StatusChip>
    );
  }
  // Only “sent” and “discarded” get this far. The outcome props go on their text alone, and the
  // time is added only for a sent email.
  const sent = status === 'sent';
  return (
    <>
      <Icon name={sent ? 'check' : 'x'} size={14} />
      <span {...outcome}>
        {translate(sent ? 'draft.sent' : 'draft.discarded')}
        {sent && at && ` · ${formatClock(at)}`}
      </span>
    </>
  );
}

function DraftText({ text }: { text: string }) {
  const [whole, setWhole] = useState(false);
  const [limit, more] = useTextLimit(text);
  // Counts lines only within the text limit, so a very long email isn't split as a whole at first.
  const lines = text.slice(0, limit).split('\n');
  // A text of 15 lines shows 12 and a toggle, while one of exactly 12 shows no toggle. The control
  // for text beyond the limit waits until the toggle is open, since that text comes after the
  // hidden lines.
  const long = lines.length > DRAFT_LINES;
  return (
    <>
      <div className="mail-draft-text">
        {(whole ? lines : lines.slice(0, DRAFT_LINES)).map((line, i) => (
          <p key={i} data-quoted={line.startsWith('>') || undefined}>
            {line || '\u00a0'}
          </p>
        ))}
      </div>
      {(whole || !long) && more}
      {long && (
        <ExpandToggle
          open={whole}
          onToggle={() => setWhole(!whole)}
          label={translate(whole ? 'draft.less' : 'draft.more')}
        />
      )}
    </>
  );
}

/** Shows an email that an agent has written. It is sent only with the person's consent. */
export function MailDraftCard({ message, draft }: { message: Message; draft: MailDraft }) {
  const [busy, setBusy] = useState<'send' | 'discard' | null>(null);
  const [failure, setFailure, tellIfGone] = useDialogError(translate('draft.failed'));
  /** The content that the person saw when they clicked “Send”. The confirmation is open while it is set. */
  const [asking, setAsking] = useState<string | null>(null);
  // Stays set until the next click on “Send”, so the notice outlasts the closed confirmation.
  const [changed, setChanged] = useState(false);

  // A send that was started here shows as sending at once, even during the check that precedes the
  // request. A discard leaves the status as it is and only marks its button.
  const status = busy === 'send' ? 'sending' : draft.status;
  const open = isOpen(status);
  const { outcome, noteDecision } = useOutcomeFocus(open);
  // A lost response is no failure if the email was sent.
  const error = (open && failure) || (status === 'pending' && draft.error);
  const subject = draft.subject || translate('draft.noSubject');
  // The card and the confirmation share these marked strings, so both show the same addresses. The
  // comparison of contents uses the unmarked draft.
  const to = markCharacters(draft.to.join(', '));
  const cc = markCharacters(draft.cc?.join(', ') ?? '');
  const from = markCharacters(draft.from ?? '');
  const about = contentOf(draft);
  // Sets state during rendering, so the outdated confirmation is never painted. This can't loop,
  // because the condition is false once the stored content is null. During a request nothing is
  // done here: the request clears the stored content itself when it ends.
  if (asking !== null && asking !== about && !busy) {
    setAsking(null);
    setChanged(true);
  }

  /** Returns whether the draft is as the person saw it. A text that changed during a disconnect must not be sent. */
  const isAsSeen = async () => {
    // A message or draft that can't be found ends in an exception, which the caller shows as the
    // failure.
    const newest = readMailDraft((await reloadMessage(message))?.meta?.mail_draft);
    if (!newest) throw new Error(translate('files.gone'));
    // A draft that is already being sent, or has been decided, stops the send without a notice.
    if (newest.status !== 'pending') return false;
    // This function belongs to the render in which the person confirmed, so it compares with what
    // they saw then, even if the reload has updated the card in the meantime.
    if (contentOf(newest) === about) return true;
    setChanged(true);
    tellIfGone(translate('draft.changed'));
    return false;
  };

  const decide = async (action: 'send' | 'discard') => {
    if (busy) return;
    noteDecision();
    setBusy(action);
    setFailure('');
    // The matching release is in the finally block, so it also runs after an error and after the
    // early return below.
    const releaseQuit = finishAtQuit();
    try {
      // Discarding skips the check, because no email goes out and the content doesn't matter.
      if (action === 'send' && !(await isAsSeen())) return;
      const api = getApi()!;
      const request = () =>
        action === 'send' ? api.sendMailDraft(draft.id) : api.discardMailDraft(draft.id);
      // Merges the answer into the draft that the callback receives, not into the one from this
      // render. If that draft is unreadable or already sent or discarded, the callback returns
      // false, so a final status isn't overwritten.
      await decideOn(message, request, ({ mail_draft }, answer) => {
        const now = readMailDraft(mail_draft);
        return now !== null && isOpen(now.status) && { mail_draft: { ...now, ...answer } };
      });
    } catch (reason) {
      setFailure(reason);
    } finally {
      // Runs on every outcome. The confirmation therefore closes after a failure too, and the
      // error appears in the card's note.
      releaseQuit();
      setBusy(null);
      setAsking(null);
    }
  };

  // An empty sender or “cc” leaves an empty string in this list, which the filter for objects
  // removes before the card gets it.
  const facts = [
    from && {
      key: translate('draft.from'),
      value: draft.from_name ? `${draft.from_name} ${isolated(`<${from}>`)}` : from,
    },
    { key: translate('draft.to'), value: to },
    cc && { key: translate('draft.cc'), value: cc },
    { key: translate('draft.subject'), value: subject },
  ];
  // The note holds one text at a time: an error takes precedence over the notice of a change, and
  // that notice also disappears once the draft is no longer open.
  return (
    <>
      <MessageCard
        className="mail-draft"
        state={status}
        emphasis={open ? 'strong' : status === 'discarded' ? 'quiet' : undefined}
        art={<Icon name="mail" size={20} />}
        title={translate(draft.kind === 'reply' ? 'draft.titleReply' : 'draft.title')}
        status={
          status !== 'pending' && <DraftStatus status={status} at={draft.decided_at} outcome={outcome} />
        }
        statusTone={status === 'sent' ? 'ok' : undefined}
        facts={facts.filter((fact) => typeof fact === 'object')}
        note={
          error ? (
            <span role="alert" className="mail-draft-error">
              <b>{translate('draft.failed')}:</b> {error}
            </span>
          ) : (
            changed && open && <span role="alert">{translate('draft.changed')}</span>
          )
        }
        actions={
          open && (
            <>
              <ConsentButton
                about={about}
                variant="ghost"
                icon="x"
                loading={busy === 'discard'}
                disabled={busy === 'send' || status === 'sending'}
                onClick={() => void decide('discard')}
              >
                {translate('draft.discard')}
              </ConsentButton>
              <ConsentButton
                about={about}
                variant="primary"
                icon="send"
                loading={status === 'sending'}
                disabled={busy === 'discard'}
                onClick={() => {
                  // The click accepts the text as it is now, so the old notice goes. The
                  // confirmation opens because the stored content equals the current one.
                  setChanged(false);
                  setAsking(about);
                }}
              >
                {translate(status === 'sending' ? 'draft.sending' : 'draft.send')}
              </ConsentButton>
            </>
          )
        }
      >
        <DraftText text={draft.text} />
      </MessageCard>
      {/* The confirmation closes if the draft is sent or discarded on another device. */}
      {asking === about && open && (
        <ConfirmDialog
          consent
          tone="primary"
          mark="send"
          title={translate('draft.confirmTitle', { to })}
          confirm={translate('draft.send')}
          busy={busy === 'send'}
          onConfirm={() => void decide('send')}
          onClose={() => setAsking(null)}
        >
          {cc && <p className="mail-draft-cc">{`${translate('draft.cc')}: ${cc}`}</p>}
          {translate('draft.confirmText', { subject, from: isolated(from) })}
        </ConfirmDialog>
      )}
    </>
  );
}
