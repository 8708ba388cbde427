// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, expect, test } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Org, OrgDetail, OrgInvitation, OrgMember, OrgRole } from '@/lib/records/people';
import { setLanguage } from '@/lib/texts/translate';
import { ME } from '@/store/testing/service';
import { openWorkspace } from '@/store/testing/workspace';
import { OrgMembersRoute } from './members-page';
import '../texts';

afterEach(cleanup);

/** Opens an organisation with two members. The page still assumes that the person has the role `known`. */
function openPage(
  known: OrgRole,
  roles: { mine: OrgRole; theirs: OrgRole },
  lose = () => {},
  listOrgInvitations = async (): Promise<OrgInvitation[]> => [],
) {
  setLanguage('en');
  const org = (role: OrgRole) => ({ id: 'o', name: 'Nord', slug: 'nord', role }) as Org;
  // ME as the id makes a member the viewer's own row; a different id makes somebody else.
  const member = (user_id: string, first_name: string, role: OrgRole) =>
    ({ user_id, first_name, email: `${user_id}@example.com`, role }) as OrgMember;
  openWorkspace(
    {
      // The service answers with the real role, while the store below starts with `known`. A test
      // can therefore let the two disagree.
      listOrgs: async () => [org(roles.mine)],
      getOrg: async () => org(roles.mine) as OrgDetail,
      // `roles` is read at each call, so a test that changes the object also changes the next
      // response.
      listOrgMembers: async () => [member(ME, 'Mira', roles.mine), member('jonas', 'Jonas', roles.theirs)],
      listOrgInvitations,
      // `lose` runs in place of a real change. If it throws, the async function turns that into a
      // rejected request.
      setOrgMemberRole: async () => lose(),
    },
    { orgs: [org(known)], contextOrgId: 'o' },
  );
  render(
    <>
      <OrgMembersRoute />
      <ToastHost />
    </>,
  );
}

/**
 * MemberRow renders this button only with the right to change roles, so finding it proves that the
 * page grants that right.
 */
const roleOfJonas = () => screen.findByRole('button', { name: /^Role of Jonas/ });

test('a person who became the owner while the settings were open can change roles', async () => {
  // The store says "member" and the service says "owner". The button can appear only after the
  // page has taken over the newer role.
  openPage('member', { mine: 'owner', theirs: 'admin' });
  await roleOfJonas();
});

test('transferring the ownership succeeds even if the response got lost', async () => {
  const roles: { mine: OrgRole; theirs: OrgRole } = { mine: 'owner', theirs: 'member' };
  openPage('owner', roles, () => {
    // The roles change before the error is thrown, as if the service had done the work and only
    // its answer had failed.
    Object.assign(roles, { mine: 'admin', theirs: 'owner' });
    // The repeated request is refused, because the person is no longer the owner.
    throw new ApiError(403, 'Only owners may do this.');
  });
  fireEvent.keyDown(await roleOfJonas(), { key: 'Enter' });
  // This menu item only opens the dialog. The button of the dialog has the same words without the
  // dots and starts the change.
  fireEvent.click(await screen.findByText('Make owner …'));
  fireEvent.click(screen.getByRole('button', { name: 'Make owner' }));
  // The success toast shows that the 403 was overruled, because the member list already names
  // Jonas as the owner.
  await screen.findByText('Jonas is now Owner');
  // Nobody may change the role of an owner, so the role button has to be gone from his row.
  expect(screen.queryByRole('button', { name: /^Role of Jonas/ })).toBeNull();
});

test('a failed load of the invitations is not shown as an empty list', async () => {
  // The mock reads this flag at each call, so clearing it lets the retry succeed.
  let fails = true;
  openPage('owner', { mine: 'owner', theirs: 'member' }, undefined, async () => {
    if (fails) throw new ApiError(500, 'down');
    return [];
  });
  const retry = await screen.findByRole('button', { name: 'Try again' });
  expect(screen.queryByText('No pending invitations.')).toBeNull();
  fails = false;
  fireEvent.click(retry);
  await screen.findByText('No pending invitations.');
});
