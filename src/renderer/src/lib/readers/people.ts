/*
 * Checks the signed-in person's profile, other people, and organisations with their members,
 * invitations and data processing agreement. People and members are identified by `user_id`,
 * organisations and invitations by `id`, and an entry without its own is dropped.
 */
import { textOrNumber } from 'bolm-ui/fields';
import type {
  Human,
  Org,
  OrgDetail,
  OrgDpa,
  OrgInvitation,
  OrgMember,
  OrgRole,
  Profile,
} from '@/lib/records/people';
import { flag, id, oneOf, orNull, record, text, time } from './reader';

/**
 * An unknown or missing required role becomes `member`, so it can't pass for an admin or owner.
 */
const role = oneOf<OrgRole>('member', 'admin', 'owner');

type CurrentOrg = NonNullable<Profile['current_org']>;

/**
 * A profile needs a user with an id. An unusable organisation only becomes null.
 */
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

export const readOrgDetail = record<OrgDetail>({ id, name: text, slug: text }, { avatar_url: orNull(text) });

export const readOrgMember = record<OrgMember>(
  { user_id: id, email: text, role },
  { first_name: orNull(text), last_name: orNull(text), avatar_url: orNull(text), joined_at: orNull(time) },
);

export const readOrgInvitation = record<OrgInvitation>(
  { id, email: text, role, status: text },
  { expires_at: orNull(time) },
);

/**
 * Both versions may arrive as text or as a number.
 */
export const readOrgDpa = record<OrgDpa>(
  {
    version: textOrNumber,
    applies_version: textOrNumber,
    // Counts as in force unless the service sends a literal false, so a missing field means true.
    in_force: (value) => value !== false,
    url: text,
    signed_copy_email: text,
  },
  {
    since: orNull(time),
    effective_from: orNull(time),
    changelog: orNull(record<NonNullable<OrgDpa['changelog']>>({}, { de: text, en: text })),
  },
);
