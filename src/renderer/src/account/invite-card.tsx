import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { clearPendingInvite, type PendingInvite } from './pending-invite';

/** The first characters of the first two words; hyphens, dots and underscores part words too. */
function orgInitials(name: string): string {
  const words = name.split(/[\s.\-_]+/).filter(Boolean);
  const letters = words.slice(0, 2).map((word) => [...word][0]?.toUpperCase());
  return letters.join('') || '?';
}

/** The info of an invitation that can still be accepted. */
export const openInvitation = (invite: PendingInvite | null) =>
  invite?.info?.status === 'pending' ? invite.info : null;

export function InviteCard({ invite }: { invite: PendingInvite | null }) {
  if (!invite || invite.loading) return null;
  const info = openInvitation(invite);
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
        <strong>{info ? title : translate('invite.loginHintPlain')}</strong>
        {info && <small>{translate('auth.inviteFor', { email: info.email })}</small>}
        <button type="button" className="ob-link" data-quiet onClick={clearPendingInvite}>
          {translate('invite.dismiss')}
        </button>
      </p>
    </aside>
  );
}
