/*
 * Turns the service's JSON about supported versions into a `ClientPolicy` and judges a client's
 * version by it. A policy arrives either in an answer sorted by platform or in the body of a 426
 * refusal. Both ways lead through `parseClientPolicy`, which sets unusable fields to null instead
 * of rejecting the whole policy. Nothing here keeps state.
 */
import { isRecord } from 'bolm-ui/fields';
import { isVersionOlder, parseClientVersion } from './version';

/** The versions of this kind of client that the service supports. */
export interface ClientPolicy {
  min_supported: string | null;
  recommended: string | null;
  latest: string | null;
  download_url: string | null;
  message: { de: string | null; en: string | null };
}

export type PolicyPlatform = 'mac' | 'windows';
export type PolicyVerdict = 'ok' | 'hint' | 'blocked';

const textOrNull = (value: unknown) => (typeof value === 'string' && value.trim()) || null;
/**
 * Keeps the trimmed text, not the parsed numbers: ' 2.0 ' becomes '2.0', and 'soon' becomes null.
 */
const versionOrNull = (value: unknown) => (parseClientVersion(value) ? textOrNull(value) : null);

export const policyPlatformKey = (platform: string | undefined): PolicyPlatform | null =>
  platform === 'darwin' ? 'mac' : platform === 'win32' ? 'windows' : null;

export function parseClientPolicy(raw: unknown): ClientPolicy | null {
  if (!isRecord(raw)) return null;
  const address = textOrNull(raw.download_url);
  const message = isRecord(raw.message) ? raw.message : {};
  return {
    min_supported: versionOrNull(raw.min_supported),
    recommended: versionOrNull(raw.recommended),
    latest: versionOrNull(raw.latest),
    download_url: address && /^https:\/\//i.test(address) ? address : null,
    message: { de: textOrNull(message.de), en: textOrNull(message.en) },
  };
}

export function policyForPlatform(answer: unknown, platform: PolicyPlatform): ClientPolicy | null {
  const platforms = isRecord(answer) ? answer.platforms : null;
  return isRecord(platforms) && Object.hasOwn(platforms, platform)
    ? parseClientPolicy(platforms[platform])
    : null;
}

export function clientPolicyVerdict(policy: ClientPolicy | null, current: string): PolicyVerdict {
  if (!policy) return 'ok';
  // The minimum comes first, so a version below both limits is blocked, not just hinted at. A
  // limit of null has no effect.
  if (isVersionOlder(current, policy.min_supported)) return 'blocked';
  return isVersionOlder(current, policy.recommended) ? 'hint' : 'ok';
}

/** Returns the policy from the refusal of an outdated client, or null if the refusal has another reason. */
export function outdatedPolicyFrom426(status: number, body: unknown): ClientPolicy | null {
  if (status !== 426 || !isRecord(body)) return null;
  const code = body.error ?? (isRecord(body.detail) ? body.detail.code : undefined);
  if (code !== 'client_outdated') return null;
  // A refusal without a usable policy still returns one, with all fields null, because the caller
  // takes null to mean that the client isn't outdated.
  return parseClientPolicy(body.policy) ?? parseClientPolicy({});
}

export function policyMessage(policy: ClientPolicy | null, lang: string): string | null {
  if (!policy) return null;
  const { de, en } = policy.message;
  // A missing text falls back to the other language.
  return (lang === 'de' ? de : en) ?? en ?? de;
}
