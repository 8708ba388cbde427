import type { PrivacyAvailability, PrivacySettings } from '@/lib/api/privacy-settings';

export type PrivacyControl = 'auto_detect' | 'categories' | 'images' | 'modules' | 'mcp';

/** Why a control can't be used. The service may send other reasons too. */
export type PrivacyLockReason =
  | 'server_outdated'
  | 'needs_enabled'
  | 'needs_auto_detect'
  | 'consent_required'
  | 'pii_unavailable'
  | 'read_only'
  | (string & {});

/** Reasons that the page determines itself, because they depend on unsaved edits, which the service doesn't know. */
const OWN_REASONS = ['needs_enabled', 'needs_auto_detect', 'consent_required'];

const privacyBlockReason = ({ reason }: PrivacyAvailability): PrivacyLockReason | null =>
  reason && !OWN_REASONS.includes(reason) ? reason : null;

export const privacyConsentRequired = ({ availability, consent }: PrivacySettings): boolean =>
  availability.auto_detect.reason === 'consent_required' ||
  availability.images.reason === 'consent_required' ||
  (consent?.required === true && !consent.allowed);

export function privacyLockReason(
  settings: PrivacySettings,
  control: PrivacyControl,
): PrivacyLockReason | null {
  const { legacy, enabled, auto_detect, images, availability } = settings;
  if (legacy) return 'server_outdated';
  if (!enabled) return 'needs_enabled';
  if (control === 'modules' || control === 'mcp') return null;
  // Switching off needs no consent, so missing consent locks only controls that are off.
  const consent = (on: boolean) => (!on && privacyConsentRequired(settings) ? 'consent_required' : null);
  const detection = privacyBlockReason(availability.auto_detect);
  if (control === 'auto_detect') return detection ?? consent(auto_detect);
  if (!auto_detect) return 'needs_auto_detect';
  if (detection || control === 'categories') return detection;
  return privacyBlockReason(availability.images) ?? consent(images);
}

/** Returns whether a control shows as on. It shows as off if the stored setting can't take effect. */
export function privacyOptionActive(
  settings: PrivacySettings,
  control: PrivacyControl,
  stored: boolean,
): boolean {
  const lock = privacyLockReason(settings, control);
  return stored && (lock === null || lock === 'consent_required');
}

export type Scope = 'all' | 'some' | 'none';

function scopeOf(entries: readonly { enabled: boolean }[]): Scope {
  const on = entries.filter(({ enabled }) => enabled).length;
  if (on === entries.length) return 'all';
  return on === 0 ? 'none' : 'some';
}

export const moduleScope = ({ modules }: PrivacySettings): Scope => scopeOf(modules);
export const mcpScope = ({ mcp_servers }: PrivacySettings): Scope => scopeOf(mcp_servers);
