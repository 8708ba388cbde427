/*
 * Collects the requests about the person's own account: profile, settings, email address, data
 * exports, deletion and legal consent. Each function sends one request through the given
 * transport. Answers go through a reader where one is named, otherwise the type parameter only
 * states the expected shape.
 */
import { readDataExport, readDeletionCheck } from '@/lib/readers/account';
import { readLegalConsent } from '@/lib/readers/legal';
import { readProfile } from '@/lib/readers/people';
import type { LegalConsentDocument } from '@/lib/records/legal';
import { currentLang } from '@/lib/texts/translate';
import { listOf } from './responses';
import { EMAIL_STATUS, PROFILE } from './start-paths';
import type { Transport } from './transport';

/**
 * Only `voice_language` is spelled out. The index signature lets other settings pass through with
 * unknown values, so they have to be checked before use.
 */
interface UserSettings {
  voice_language?: string | null;
  [setting: string]: unknown;
}

export interface EmailStatus {
  verified: boolean;
  email: string;
  /** The earliest time at which the service sends another verification code. */
  resend_available_at: string | null;
}

/**
 * Names each accepted document by type and version, so the acceptance refers to one particular
 * wording.
 */
export interface LegalAcceptanceRequest {
  documents: Pick<LegalConsentDocument, 'document_type' | 'version'>[];
  locale: string;
}

export const accountEndpoints = (api: Transport) => ({
  getProfile: () => api.read(readProfile, 'GET', PROFILE),
  getUserSettings: () => api.req<UserSettings>('GET', '/auth/user/settings'),
  // The changes are nested under `settings` in the body, while the answer is typed as the bare
  // settings.
  updateUserSettings: (settings: UserSettings) =>
    api.req<UserSettings>('PATCH', '/auth/user/settings', { settings }),
  // The email address travels in the body of the DELETE request as the confirmation.
  deleteAccount: async (email: string): Promise<void> => {
    await api.req('DELETE', '/auth/user/account', { confirm_email: email });
  },

  getEmailStatus: () => api.req<EmailStatus>('GET', EMAIL_STATUS),
  sendEmailVerification: () =>
    api.req<Pick<EmailStatus, 'resend_available_at'>>('POST', '/auth/email/send', {}),
  confirmEmail: (code: string) => api.req('POST', '/auth/email/confirm', { code }),
  changeEmail: (email: string) =>
    api.req<{ email?: string; resend_available_at: string | null }>('POST', '/auth/email/change', { email }),

  listExports: async () => listOf(await api.req('GET', '/account/exports'), 'exports', readDataExport),
  createExport: () => api.read(readDataExport, 'POST', '/account/exports'),
  // Without an organisation id, the body contains `personal` instead.
  workspaceArchiveLink: (orgId?: string | null) =>
    api.req<{ url: string }>('POST', '/account/workspace-archive/link', { org_id: orgId || 'personal' }),
  deletionCheck: () => api.read(readDeletionCheck, 'GET', '/account/deletion-check'),

  // The language is read at each call, so a change of language applies from the next request on.
  getLegalConsent: () => api.read(readLegalConsent, 'GET', `/legal/consent?lang=${currentLang()}`),
  acceptLegalConsent: (acceptance: LegalAcceptanceRequest) =>
    api.read(readLegalConsent, 'POST', `/legal/consent?lang=${currentLang()}`, acceptance),
  deferLegalConsent: () =>
    api.read(readLegalConsent, 'POST', `/legal/consent/defer?lang=${currentLang()}`, {}),
});
