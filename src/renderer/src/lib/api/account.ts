import { readDataExport, readDeletionCheck } from '@/lib/readers/account';
import { readLegalConsent } from '@/lib/readers/legal';
import { readProfile } from '@/lib/readers/people';
import { currentLang } from '@/lib/texts/translate';
import { listOf } from './answers';
import type { Transport } from './transport';

export interface UserSettings {
  voice_language?: string | null;
  [setting: string]: unknown;
}

export interface EmailStatus {
  verified: boolean;
  email: string;
  /** From when a new code may be sent. */
  resend_available_at: string | null;
}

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

export interface LegalConsentDocument {
  document_type: string;
  version: number;
  url?: string | null;
  changelog?: { de?: string; en?: string } | null;
}

export interface LegalAcceptance {
  accepted_version?: number | null;
  accepted_at?: string | null;
  current_version?: number | null;
}

export interface LegalConsentStatus {
  action?: string | null;
  documents?: LegalConsentDocument[];
  /** False: the documents are for information only. */
  requires_consent?: boolean;
  blocks_work?: boolean;
  can_defer?: boolean;
  deferred_until?: string | null;
  pending?: boolean;
  accepted?: Record<string, LegalAcceptance> | null;
}

export interface LegalAcceptanceRequest {
  documents: Pick<LegalConsentDocument, 'document_type' | 'version'>[];
  locale: string;
}

export const accountEndpoints = (api: Transport) => ({
  getProfile: () => api.read(readProfile, 'GET', '/auth/user/profile'),
  getUserSettings: () => api.req<UserSettings>('GET', '/auth/user/settings'),
  updateUserSettings: (settings: UserSettings) =>
    api.req<UserSettings>('PATCH', '/auth/user/settings', { settings }),
  deleteAccount: async (email: string): Promise<void> => {
    await api.req('DELETE', '/auth/user/account', { confirm_email: email });
  },

  getEmailStatus: () => api.req<EmailStatus>('GET', '/auth/email/status'),
  sendEmailVerification: () =>
    api.req<Pick<EmailStatus, 'resend_available_at'>>('POST', '/auth/email/send', {}),
  confirmEmail: (code: string) => api.req('POST', '/auth/email/confirm', { code }),
  changeEmail: (email: string) =>
    api.req<{ email?: string; resend_available_at: string | null }>('POST', '/auth/email/change', { email }),

  listExports: async () => listOf(await api.req('GET', '/account/exports'), 'exports', readDataExport),
  createExport: () => api.read(readDataExport, 'POST', '/account/exports'),
  workspaceArchiveLink: (orgId?: string | null) =>
    api.req<{ url: string }>('POST', '/account/workspace-archive/link', { org_id: orgId || 'personal' }),
  deletionCheck: () => api.read(readDeletionCheck, 'GET', '/account/deletion-check'),

  getLegalConsent: () => api.read(readLegalConsent, 'GET', `/legal/consent?lang=${currentLang()}`),
  acceptLegalConsent: (acceptance: LegalAcceptanceRequest) =>
    api.read(readLegalConsent, 'POST', `/legal/consent?lang=${currentLang()}`, acceptance),
  deferLegalConsent: () =>
    api.read(readLegalConsent, 'POST', `/legal/consent/defer?lang=${currentLang()}`, {}),
});
