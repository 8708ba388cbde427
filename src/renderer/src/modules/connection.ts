import type { StatusChipProps } from 'bolm-ui/badge';
import type { ModuleCheck, ModuleField, ModuleRecord } from '@/lib/records/modules';
import { hasText, translate } from '@/lib/texts/translate';
import { remoteErrorParts } from '@/ui/errors';
import { looksExpired } from '@/ui/module-status';
import { privacyNoticeLabels } from './notice-labels';
import './texts';

interface FormMode {
  /** Whether the person can choose between installing an app at the provider and entering their own token. */
  manual: boolean;
  viaToken: boolean;
  showForm: boolean;
}

export function connectionFormMode(
  module: ModuleRecord | null,
  { ownToken = false, editing = false } = {},
): FormMode {
  const manual = module?.auth === 'oauth' && module.manual === true;
  if (!module || module.status === 'not_activated') return { manual, viaToken: false, showForm: false };
  const { auth, connected, source, via } = module;
  const viaToken = manual && connected && source === 'user' && via === 'credentials';
  const credentials = auth === 'credentials' && (!connected || editing || source === 'org');
  return { manual, viaToken, showForm: credentials || (manual && (ownToken || (viaToken && editing))) };
}

type ModuleStatus =
  | 'checking'
  | 'expired'
  | 'error'
  | 'not_activated'
  | 'notice'
  | 'connectedOrg'
  | 'connected'
  | 'off'
  | 'activeNotConnected'
  | 'not_connected';

interface StatusMarks {
  checking?: boolean;
  /** Whether somebody still has to accept the privacy notice. */
  notice?: boolean;
}

function moduleStatus(module: ModuleRecord, { checking, notice }: StatusMarks = {}): ModuleStatus {
  if (checking && module.connected && !module.check) return 'checking';
  if (module.status === 'error') return looksExpired(module.check?.error) ? 'expired' : 'error';
  if (module.status === 'not_activated') return 'not_activated';
  if (notice) return 'notice';
  if (module.status === 'connected') return module.source === 'org' ? 'connectedOrg' : 'connected';
  if (module.auth === 'none') return 'off';
  return module.org_active ? 'activeNotConnected' : 'not_connected';
}

const TONES: Partial<Record<ModuleStatus, StatusChipProps['tone']>> = {
  expired: 'error',
  error: 'error',
  notice: 'warn',
  connectedOrg: 'ok',
  connected: 'ok',
};

export function moduleStatusPill(module: ModuleRecord, marks?: StatusMarks) {
  const status = moduleStatus(module, marks);
  const text =
    status === 'expired'
      ? translate('mods.expiredShort')
      : status === 'notice'
        ? privacyNoticeLabels().needsTitle
        : translate(`modmgr.status.${status}`);
  return { tone: TONES[status] ?? 'neutral', text, busy: status === 'checking' } as const;
}

export const checkFailure = (error: ModuleCheck['error']) => ({
  title: translate(looksExpired(error) ? 'modmgr.expired' : 'modmgr.testFail'),
  text: remoteErrorParts(error).text,
});

/** Returns in one line why a test failed, or an empty string if it succeeded. */
export function checkFailureText(check: ModuleCheck | null | undefined): string {
  if (!check || check.ok) return '';
  const { title, text } = checkFailure(check.error);
  return `${title}: ${text}`;
}

/** Returns the module with the result of a test. It affects the status only if the module is connected. */
export function withCheckResult(module: ModuleRecord, check: ModuleCheck | null): ModuleRecord {
  if (!check || !module.connected) return { ...module, check };
  return { ...module, check, status: check.ok ? 'connected' : 'error' };
}

/** Returns whether connecting takes several steps, such as installing an app or choosing a key file. */
export const needsModuleSettingsDialog = (module: ModuleRecord): boolean =>
  Boolean(module.local || module.manual || module.retired || module.pre_install_url) ||
  module.fields.some((field) => field.file_accept !== undefined);

export type FieldValues = Record<string, boolean | string>;

/** Returns the initial values of a form. Fields for secrets are always empty. */
export const initialFieldValues = (fields: readonly ModuleField[]): FieldValues =>
  Object.fromEntries(
    fields.map(({ key, type, secret, value }) => {
      if (type === 'switch') return [key, value == null || Boolean(value)];
      return [key, secret || value == null ? '' : String(value)];
    }),
  );

const isEmpty = (value: unknown) => !String(value ?? '').trim();

/** Returns a text that names the required fields that are still empty, or an empty string. */
export function missingFieldsText(fields: readonly ModuleField[], values: FieldValues): string {
  const missing = fields.filter(
    ({ key, type, required, secret, has_value }) =>
      required && type !== 'switch' && isEmpty(values[key]) && !(secret && has_value),
  );
  return missing.length
    ? translate('modmgr.missing', { fields: missing.map(({ label }) => label).join(', ') })
    : '';
}

/** Returns the values to save. Empty secrets are left out, so that the service keeps the stored ones. */
export const valuesToSend = (fields: readonly ModuleField[], values: FieldValues): FieldValues =>
  Object.fromEntries(
    fields
      .filter(({ key, type, secret }) => type === 'switch' || !secret || !isEmpty(values[key]))
      .map(({ key, type }) => [key, type === 'switch' ? Boolean(values[key]) : String(values[key] ?? '')]),
  );

/**
 * Returns the text for the error code in the link that leads back from a sign-in in the browser. Any web page can open
 * such a link, so free text isn't shown.
 */
export function oauthErrorText(code: string): string {
  const key = `modmgr.oauthErr.${code}`;
  if (hasText(key)) return translate(key);
  return /^[\w.-]{1,64}$/.test(code) ? code : translate('modmgr.status.error');
}
