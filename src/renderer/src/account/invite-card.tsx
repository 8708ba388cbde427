import { Icon } from 'bolm-ui/icon';
import { type TextKey, translate } from '@/lib/texts/translate';
import { clearPendingInvite, inviteStatus, type PendingInvite } from './pending-invite';

/** Returns the first letters of the first two words. Hyphens, dots and underscores separate words too. */
function orgInitials(name: string): string {
  const words = name.split(/[\s.\-_]+/).filter(Boolean);
  const letters = words.slice(0, 2).map((word) => [...word][0]?.toUpperCase());
  return letters.join('') || '?';
}

/** Returns the details of an invitation that can still be accepted, otherwise null. */
export const openInvitation = (invite: PendingInvite | null) =>
  invite?.info?.status === 'pending' ? invite.info : null;

const GONE_KEYS: Record<string, TextKey> = {
  expired: 'invite.expired',
  revoked: 'invite.revoked',
  accepted: 'invite.usedUp',
};

/** Returns the text that explains why an invitation with this status can't be accepted any more. */
export const inviteUnavailableText = (status: string) =>
  translate((Object.hasOwn(GONE_KEYS, status) && GONE_KEYS[status]) || 'invite.notFound');

export function InviteCard({ invite }: { invite: PendingInvite | null }) {
  if (!invite || invite.loading) return null;
  const info = openInvitation(invite);
  const status = inviteStatus(invite);
  // Explain before the sign-up why an invitation isn't valid. Otherwise, the person would create an account in vain.
  const gone = status && status !== 'pending' && inviteUnavailableText(status);
  const org = info?.org_name;
  const inviter = info?.invited_by;
  const title = inviter
    ? translate('auth.inviteCardBy', { inviter, org })
    : translate('auth.inviteCard', { org });
  return (
    <aside className="ob-invite">
      <span className="ob-invite-mark" aria-hidden="true">
        {info ? orgInitials(info.org_name) : <Icon name="mail" size={16} />}
      </span>
      <p>
        <strong>{info ? title : translate(gone ? 'invite.goneTitle' : 'invite.loginHintPlain')}</strong>
        {info && <small>{translate('auth.inviteFor', { email: info.email })}</small>}
        {gone && <small>{gone}</small>}
        <button type="button" className="ob-link" data-quiet onClick={clearPendingInvite}>
          {translate('invite.dismiss')}
        </button>
      </p>
    </aside>
  );
}
