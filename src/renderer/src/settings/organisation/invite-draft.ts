/*
 * Keeps an unfinished invitation as one text draft per person and organisation. The first line is
 * the role, the last the typed text, and the lines between are addresses.
 */
import { clearDraft, loadDraft, saveDraft } from '@/composer/drafts';
import { currentPersonId } from '@/store/place/context';

interface InviteDraft {
  role: 'member' | 'admin';
  emails: string[];
  typed: string;
}

const placeOf = (orgId: string) => `invite:${orgId}`;

/** Returns an invitation that was being written when the application ended. */
export function loadInviteDraft(orgId: string): InviteDraft | null {
  const me = currentPersonId();
  const [role, ...lines] = (me ? loadDraft(me, placeOf(orgId)) : '').split('\n');
  const typed = lines.pop();
  return typed === undefined ? null : { role: role === 'admin' ? 'admin' : 'member', emails: lines, typed };
}

export function saveInviteDraft(orgId: string, { role, emails, typed }: InviteDraft): void {
  const me = currentPersonId();
  if (!me) return;
  if (emails.length > 0 || typed.trim()) saveDraft(me, placeOf(orgId), [role, ...emails, typed].join('\n'));
  else clearDraft(me, placeOf(orgId));
}
