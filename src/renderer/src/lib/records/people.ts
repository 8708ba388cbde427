/** Records of the service. Their field names are those of its API. */

export type OrgRole = 'owner' | 'admin' | 'member';

export interface Profile {
  user: {
    id: string;
    email: string;
    firstName?: string | null;
    lastName?: string | null;
    avatarUrl?: string | null;
  };
  current_org?: { id: string; name: string; role?: OrgRole } | null;
  current_org_id?: string | null;
}

export interface Org {
  id: string;
  name: string;
  slug: string;
  role: OrgRole;
  can_manage?: boolean;
  avatar_url?: string | null;
}

/** An organisation with the details for its settings page. */
export interface OrgDetail {
  id: string;
  name: string;
  /** A unique short name, chosen when the organisation is created. */
  slug: string;
  avatar_url?: string | null;
}

export interface OrgMember {
  user_id: string;
  email: string;
  first_name?: string | null;
  last_name?: string | null;
  role: OrgRole;
  avatar_url?: string | null;
  joined_at?: string | null;
}

export interface OrgInvitation {
  id: string;
  email: string;
  role: OrgRole;
  status: string;
  expires_at?: string | null;
}

/** The data processing agreement between an organisation and the service. */
export interface OrgDpa {
  /** The newest version. It takes effect at `effective_from`. */
  version: string;
  in_force: boolean;
  effective_from?: string | null;
  changelog?: { de?: string; en?: string } | null;
  /** The version that currently applies to the organisation. */
  applies_version: string;
  since?: string | null;
  url: string;
  /** The address for requesting a signed copy. */
  signed_copy_email: string;
}

export interface Human {
  user_id: string;
  name: string;
  handle?: string | null;
  gender?: string | null;
  timezone?: string | null;
  avatar_url?: string | null;
  /** Whether this is the signed-in person. Set by the page, never by the service. */
  is_me?: boolean;
}
