/** A copy of all account data, which the service prepares in the background. */
export interface DataExport {
  status: string;
  download_url?: string | null;
  size_bytes?: number | null;
  /** When the download link expires. */
  expires_at?: string | null;
}

export interface DeletionCheck {
  /** The address that the person has to type to confirm the deletion. */
  email: string;
  can_delete: boolean;
  /** Organisations that prevent the deletion, because they have other members but no owner except the person. */
  blockers: { org_id: string; org_name: string; member_count: number }[];
  orgs_deleted_with_account: { org_name: string }[];
}
