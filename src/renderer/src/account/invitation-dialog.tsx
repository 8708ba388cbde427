/*
 * Asks a signed-in person whether to accept the pending invitation, and carries out the answer.
 * Once the workspace is ready, `InvitationDialog` mounts `OpenInvitation`, which picks one view in
 * a fixed order: failed load, loading, no longer valid, wrong address, and finally the offer
 * itself. The invitation lives in the shared pending-invite state, while a refusal by the service
 * is kept locally and overrides the loaded status. A successful acceptance first clears the
 * invitation, then reloads the organisations and at last reports the new one through `onJoined`.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Dialog } from 'bolm-ui/dialog';
import { Notice } from 'bolm-ui/notice';
import { Spinner } from 'bolm-ui/spinner';
import { showToast } from 'bolm-ui/toast';
import { type ReactNode, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import { hasText, type TextKey, translate } from '@/lib/texts/translate';
import { awaitPlace } from '@/store/place/late-places';
import { reloadOrgs } from '@/store/session/org-list';
import { getApi, getBridge, useStore } from '@/store/state';
import { formatLongDate } from '@/ui/dates';
import { normalizeEmail } from './email-rules';
import { inviteUnavailableText } from './invite-card';
import {
  clearPendingInvite,
  getPendingInvite,
  inviteStatus,
  loadPendingInvite,
  type PendingInvite,
  usePendingInvite,
} from './pending-invite';
import type { InvitationInfo } from './signup-service';
import './invitation-dialog.css';

/** Why the service refused when the person accepted the invitation. */
interface Refusal {
  /** The address that the invitation is for, if the person has another one. */
  mismatch?: string;
  /** The status of an invitation that can't be accepted any more. */
  gone?: string;
  /**
   * Set for a refusal without a more specific reason. The offer stays open with an error, so the
   * person can try again.
   */
  failed?: boolean;
}

/**
 * A missing address equals nothing, not even another missing one. The `?? ''` parts only satisfy
 * the type checker, which can't conclude from `Boolean(a && b)` that both are set.
 */
const sameEmail = (a: string | undefined, b: string | undefined) =>
  Boolean(a && b) && normalizeEmail(a ?? '') === normalizeEmail(b ?? '');

/**
 * A role without a text of its own appears as the service sent it.
 */
const inviteRoleLabel = (role: string) => {
  const key = `invite.role.${role}`;
  return hasText(key) ? translate(key) : role;
};

/**
 * The data of an error can have any shape. A value that isn't a string becomes undefined, so that
 * the fallback after `??` applies.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/**
 * Sets exactly one field of the refusal. For example, `not_pending` with the status `revoked`
 * gives `{ gone: 'revoked' }`, and without a status it gives `{ gone: 'accepted' }`. The codes
 * `expired` and `not_found` serve as the status themselves.
 */
function refusalOf(failure: ApiError, info: InvitationInfo): Refusal {
  switch (failure.code) {
    case 'email_mismatch':
      return { mismatch: textOf(failure.data?.invited_email) ?? info.email };
    case 'expired':
    case 'not_found':
      return { gone: failure.code };
    case 'not_pending':
      return { gone: textOf(failure.data?.status) ?? 'accepted' };
    default:
      return { failed: true };
  }
}

/** Offers a pending invitation once the workspace has loaded. */
export function InvitationDialog({ onJoined }: { onJoined: (orgId: string) => void }) {
  const invite = usePendingInvite();
  const ready = useStore((state) => state.phase === 'ready' && !state.loading && state.profile !== null);
  // With another `key`, a new invitation starts without the refusal of the previous one.
  return invite && ready ? <OpenInvitation key={invite.token} invite={invite} onJoined={onJoined} /> : null;
}

interface OpenInvitationProps {
  invite: PendingInvite;
  onJoined: (orgId: string) => void;
}

function OpenInvitation({ invite, onJoined }: OpenInvitationProps) {
  const [accepting, setAccepting] = useState(false);
  const [refusal, setRefusal] = useState<Refusal>({});
  // An empty address becomes undefined. The comparison below is then skipped, and the service
  // decides whether the address fits.
  const me = useStore((state) => state.profile?.user.email) || undefined;
  const { info, token } = invite;
  const org = info?.org_name;

  async function accept(): Promise<void> {
    const api = getApi();
    if (!info || accepting || !api) return;
    setAccepting(true);
    setRefusal({});
    try {
      // The response may be empty. The dialog still closes and the organisations are reloaded, but
      // `onJoined` isn't called without an ID.
      const { org_id } = (await api.acceptInvitation(token)) ?? {};
      // Another invitation may have arrived during the request. It must stay, so only the accepted
      // one is cleared.
      if (getPendingInvite()?.token === token) clearPendingInvite();
      showToast({ title: translate('invite.accepted', { org }) });
      // The dialog has closed, so the person may do something else while the organisations load.
      const isAwaited = awaitPlace();
      await reloadOrgs();
      if (org_id && isAwaited()) onJoined(org_id);
    } catch (failure) {
      const refused = refusalOf(toApiError(failure), info);
      setRefusal(refused);
      // The person may have accepted it in an earlier attempt whose response got lost, and be a member already.
      if (refused.gone === 'accepted') void reloadOrgs();
    }
    setAccepting(false);
  }

  const close = () => {
    // Ignored while the acceptance is running, so that its outcome, such as a refusal, still has a
    // dialog to appear in.
    if (!accepting) clearPendingInvite();
  };
  const frame = (title: string, children: ReactNode, footer: ReactNode) => (
    <Dialog title={title} onClose={close} size="sm" footer={footer} quietFocus>
      {children}
    </Dialog>
  );
  const quiet = (key: TextKey) => (
    <Button variant="ghost" disabled={accepting} onClick={close}>
      {translate(key)}
    </Button>
  );

  // During a retry, `loading` takes precedence, so the loading view replaces the error even if
  // `failed` is still set.
  if (invite.failed && !invite.loading) {
    return frame(
      translate('invite.loadFailed'),
      <Notice tone="error" role="alert">
        {translate('error.network')}
      </Notice>,
      <>
        {quiet('close')}
        <Button variant="primary" onClick={() => void loadPendingInvite()}>
          {translate('retry')}
        </Button>
      </>,
    );
  }
  // The refusal is newer than the loaded details. If these still say `pending` but the service
  // answers `expired`, the view for an invalid invitation appears.
  const status = refusal.gone ?? inviteStatus(invite);
  if (!status || invite.loading) {
    return frame(
      org ? translate('invite.title', { org }) : translate('invite.loading'),
      <p className="invite-wait" role="status">
        <Spinner size={14} label="" /> {translate('invite.loading')}
      </p>,
      quiet('cancel'),
    );
  }
  if (status !== 'pending' || !info) {
    return frame(
      translate('invite.goneTitle'),
      inviteUnavailableText(status),
      <Button variant="primary" onClick={close}>
        {translate('close')}
      </Button>,
    );
  }
  // A mismatch reported by the service always counts. The local comparison needs both addresses
  // and spares the person an attempt that would be refused.
  if (refusal.mismatch || (me && info.email && !sameEmail(info.email, me))) {
    return frame(
      translate('invite.mismatchTitle'),
      <Notice tone="error" role="alert">
        {translate('invite.mismatch', { email: refusal.mismatch ?? info.email, me: me ?? '—' })}
      </Notice>,
      <>
        {quiet('invite.dismiss')}
        <Button variant="primary" onClick={() => void getBridge()?.logout()}>
          {translate('invite.switchAccount')}
        </Button>
      </>,
    );
  }
  const { invited_by: inviter, expires_at } = info;
  const role = inviteRoleLabel(info.role);
  // After a general failure this same view returns with a notice, and the next attempt clears that
  // notice before it asks the service again.
  return frame(
    translate('invite.title', { org }),
    <>
      <p>
        {inviter
          ? translate('invite.lead', { inviter, org, role })
          : translate('invite.leadNoInviter', { org, role })}
      </p>
      <p className="invite-hint">
        {translate('invite.for', { email: info.email })}
        {expires_at && ` · ${translate('invite.expires', { date: formatLongDate(expires_at) })}`}
      </p>
      {refusal.failed && (
        <Notice tone="error" role="alert">
          {translate('invite.failed')}
        </Notice>
      )}
    </>,
    <>
      {quiet('invite.decline')}
      <ConsentButton variant="primary" loading={accepting} onClick={() => void accept()}>
        {translate('invite.accept')}
      </ConsentButton>
    </>,
  );
}
