import { ApiError, toApiError } from '@/lib/api/api-error';
import type { OrgRole } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

const CONFLICT = 409;

/** The service says in its own words and language which of the two it is. */
function whyNot(failure: unknown): string {
  if (!(failure instanceof ApiError) || failure.status !== CONFLICT) return errorText(failure);
  const isPending = /pending/i.test(`${failure.code} ${failure.message} ${errorText(failure)}`);
  return translate(isPending ? 'orgset.invitePending' : 'orgset.inviteMember');
}

interface InvitationsSent {
  sent: string[];
  failed: { email: string; reason: string }[];
}

/** One after another, so that the answers stand in the order of the list. */
export async function sendInvitations(
  orgId: string,
  emails: readonly string[],
  role: OrgRole,
): Promise<InvitationsSent> {
  const result: InvitationsSent = { sent: [], failed: [] };
  let silence: unknown;
  for (const email of emails) {
    try {
      if (silence) throw silence;
      await getApi()!.inviteOrgMember(orgId, email, role);
      result.sent.push(email);
    } catch (failure) {
      if (toApiError(failure).timedOut) silence = failure;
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
