import type { Human, Org, OrgRole, Profile } from '@/store/records';
import { flag, id, oneOf, orNull, record, text } from './reader';

const role = oneOf<OrgRole>('member', 'admin', 'owner');

type CurrentOrg = NonNullable<Profile['current_org']>;

export const readProfile = record<Profile>(
  {
    user: record<Profile['user']>(
      { id, email: text },
      { firstName: orNull(text), lastName: orNull(text), avatarUrl: orNull(text) },
    ),
  },
  { current_org: orNull(record<CurrentOrg>({ id, name: text }, { role })), current_org_id: orNull(id) },
);

export const readOrg = record<Org>(
  { id, name: text, slug: text, role },
  { can_manage: flag, avatar_url: orNull(text) },
);

export const readHuman = record<Human>(
  { user_id: id, name: text },
  {
    handle: orNull(text),
    gender: orNull(text),
    timezone: orNull(text),
    avatar_url: orNull(text),
    is_me: flag,
  },
);
