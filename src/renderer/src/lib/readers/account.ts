/*
 * Checks the state of a data export and whether an account can be deleted.
 */
import type { DataExport, DeletionCheck } from '@/lib/records/account';
import { flag, id, list, number, orNull, record, text, time } from './reader';

export const readDataExport = record<DataExport>(
  { status: text },
  { download_url: orNull(text), size_bytes: orNull(number), expires_at: orNull(time) },
);

/**
 * A missing `can_delete` reads as false and a missing list as an empty one, so callers can loop
 * over both lists.
 */
export const readDeletionCheck = record<DeletionCheck>(
  {
    email: text,
    can_delete: flag,
    blockers: list(
      record<DeletionCheck['blockers'][number]>({ org_id: id, org_name: text, member_count: number }, {}),
    ),
    orgs_deleted_with_account: list(record<{ org_name: string }>({ org_name: text }, {})),
  },
  {},
);
