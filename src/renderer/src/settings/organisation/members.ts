/*
 * Rules for members and invitations that work on plain records and send no requests. They decide
 * which name is shown, who may do what, which rows a list has and in which order, and whether an
 * invitation is open or expired. The caller passes in the viewer and the current time.
 */
import type { OrgInvitation, OrgMember, OrgRole } from '@/lib/records/people';
import { uiLocale } from '@/ui/dates';
import { ROLE_RANK } from '@/ui/org-role';

export type MemberFilter = 'all' | 'admins';

export const memberName = ({ first_name, last_name, email }: OrgMember): string =>
  [first_name, last_name].filter(Boolean).join(' ') || email;

/** Returns what the viewer may do with a member. Only the owner changes roles, and nobody can remove the owner. */
export function memberRights(viewer: { id?: string; role: OrgRole | null }, member: OrgMember) {
  const isOther = member.user_id !== viewer.id && member.role !== 'owner';
  const isOwner = viewer.role === 'owner';
  return {
    changeRole: isOther && isOwner,
    remove: isOther && (isOwner || (viewer.role === 'admin' && member.role === 'member')),
  };
}

/**
 * Filters first and then sorts by rank, with the name deciding between equal ranks. The filters
 * return new arrays, so the sort doesn't touch the caller's list.
 */
export function shownMembers(
  members: readonly OrgMember[],
  filter: MemberFilter = 'all',
  search = '',
): OrgMember[] {
  // An empty search matches everybody, because each string includes ''. The line break between
  // name and address keeps a search from matching across the two.
  const wanted = search.trim().toLowerCase();
  return members
    .filter((member) => filter === 'all' || member.role !== 'member')
    .filter((member) => `${memberName(member)}\n${member.email}`.toLowerCase().includes(wanted))
    .sort(
      (a, b) =>
        ROLE_RANK[b.role] - ROLE_RANK[a.role] || memberName(a).localeCompare(memberName(b), uiLocale()),
    );
}

/**
 * An expired invitation still counts as open here; isExpired tells the two apart.
 */
export const isOpenInvitation = ({ status }: OrgInvitation): boolean =>
  status === 'pending' || status === 'expired';

/**
 * Without an end date only the status decides. An unreadable date gives NaN, for which the
 * comparison is false.
 */
export const isExpired = ({ status, expires_at }: OrgInvitation, now: number): boolean =>
  status === 'expired' || (!!expires_at && Date.parse(expires_at) <= now);
