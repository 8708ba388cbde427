// @vitest-environment happy-dom

import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { OrgInvitation, OrgRole } from '@/lib/records/people';
import { setLanguage } from '@/lib/texts/translate';
import { InvitationsSection } from './invitations';
import './texts';

afterEach(cleanup);

/**
 * Only the fields these tests need, hence the cast. The role doubles as the id, which keeps the
 * row keys different. Without an expiry date, the row shows just the role.
 */
const invitation = (role: OrgRole) =>
  ({ id: role, email: `${role}@example.com`, role, status: 'pending' }) as OrgInvitation;

test('an invitation can be sent again only by people who may invite for its role', () => {
  setLanguage('en');
  const shown = (canInviteAdmins: boolean) => {
    const invitations = [invitation('admin'), invitation('member')];
    render(
      <InvitationsSection
        orgId="o"
        invitations={invitations}
        canInviteAdmins={canInviteAdmins}
        onChange={async () => {}}
      />,
    );
    // The cleanup must come before the next render, or its buttons would be counted together with
    // these.
    const count = screen.getAllByRole('button', { name: 'Send again' }).length;
    cleanup();
    return count;
  };
  // The member invitation keeps its button in both cases, the admin invitation only in the first.
  expect([shown(true), shown(false)]).toEqual([2, 1]);
});
