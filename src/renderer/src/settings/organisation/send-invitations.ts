import { ApiError, toApiError } from '@/lib/api/api-error';
import type { OrgRole } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

const CONFLICT = 409;

/**
 * Returns why an invitation failed. Only the text of a conflict error tells whether the address is already invited or
 * belongs to a member.
 */
function whyNot(failure: unknown): string {
  if (!(failure instanceof ApiError) || failure.status !== CONFLICT) return errorText(failure);
  const isPending = /pending/i.test(`${failure.code} ${failure.message} ${errorText(failure)}`);
  return translate(isPending ? 'orgset.invitePending' : 'orgset.inviteMember');
}

interface InvitationsSent {
  sent: string[];
  failed: { email: string; reason: string }[];
}

/**
 * Sends the invitations one after another, which keeps the results in order. After a timeout, the others are not tried.
 */
export async function sendInvitations(
  orgId: string,
  emails: readonly string[],
  role: OrgRole,
): Promise<InvitationsSent> {
  const result: InvitationsSent = { sent: [], failed: [] };
  let timeout: unknown;
  for (const email of emails) {
    try {
      if (timeout) throw timeout;
      await getApi()!.inviteOrgMember(orgId, email, role);
      result.sent.push(email);
    } catch (failure) {
      if (toApiError(failure).timedOut) timeout = failure;
      result.failed.push({ email, reason: whyNot(failure) });
    }
  }
  return result;
}

export function failureText({ sent, failed }: InvitationsSent): string {
  if (failed.length === 1 && sent.length === 0) return failed[0]!.reason;
  return translate('s1.invite.partly', {
    ok: sent.length,
    failed: failed.length,
    reason: failed.map(({ email, reason }) => `${email} (${reason})`).join(', '),
  });
}
