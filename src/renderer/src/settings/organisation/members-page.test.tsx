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

/** An organisation of two in which the person has this role by now; the page still knows another one. */
function openPage(
  known: OrgRole,
  roles: { mine: OrgRole; theirs: OrgRole },
  lose = () => {},
  listOrgInvitations = async (): Promise<OrgInvitation[]> => [],
) {
  setLanguage('en');
  const org = (role: OrgRole) => ({ id: 'o', name: 'Nord', slug: 'nord', role }) as Org;
  const member = (user_id: string, first_name: string, role: OrgRole) =>
    ({ user_id, first_name, email: `${user_id}@example.com`, role }) as OrgMember;
  openWorkspace(
    {
      listOrgs: async () => [org(roles.mine)],
      getOrg: async () => org(roles.mine) as OrgDetail,
      listOrgMembers: async () => [member(ME, 'Mira', roles.mine), member('jonas', 'Jonas', roles.theirs)],
      listOrgInvitations,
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

const roleOfJonas = () => screen.findByRole('button', { name: /^Role of Jonas/ });

test('whoever has become the owner while the settings are open has their rights', async () => {
  openPage('member', { mine: 'owner', theirs: 'admin' });
  await roleOfJonas();
});

test('an ownership that was handed over although the answer got lost is no failure', async () => {
  const roles: { mine: OrgRole; theirs: OrgRole } = { mine: 'owner', theirs: 'member' };
  openPage('owner', roles, () => {
    Object.assign(roles, { mine: 'admin', theirs: 'owner' });
    // The request was repeated, by somebody who is no owner any more.
    throw new ApiError(403, 'Only owners may do this.');
  });
  fireEvent.keyDown(await roleOfJonas(), { key: 'Enter' });
  fireEvent.click(await screen.findByText('Make owner …'));
  fireEvent.click(screen.getByRole('button', { name: 'Make owner' }));
  await screen.findByText('Jonas is now Owner');
  expect(screen.queryByRole('button', { name: /^Role of Jonas/ })).toBeNull();
});

test('invitations that couldn’t be loaded are not said to be none', async () => {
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
