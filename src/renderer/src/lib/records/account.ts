/** A copy of all account data, which the service prepares by itself. */
export interface DataExport {
  status: string;
  download_url?: string | null;
  size_bytes?: number | null;
  /** Until when the link works. */
  expires_at?: string | null;
}

export interface DeletionCheck {
  /** What the person types to confirm. */
  email: string;
  can_delete: boolean;
  /** Organisations of which the person is the only owner while others are members. */
  blockers: { org_id: string; org_name: string; member_count: number }[];
  orgs_deleted_with_account: { org_name: string }[];
}
