/*
 * Turns the service's untyped answer about privacy into a complete PrivacySettings object, so that
 * code using it needn't handle missing or malformed fields. normalizePrivacySettings is the entry
 * point and hands each nested part to a helper that replaces or drops what doesn't fit. Null
 * mostly stands for something the service didn't report, which keeps it apart from false or an
 * empty list. PrivacyPatch describes the opposite direction and holds just the changed settings.
 */
import { type Fields, recordOf } from 'bolm-ui/fields';
/** The privacy settings of an organisation. Responses of older services are converted to the current format. */

export const PRIVACY_CATEGORIES = ['PER', 'ORG', 'LOC', 'EML', 'TEL', 'IBN', 'IDN', 'DOB', 'MED'] as const;
export type PrivacyCategory = (typeof PRIVACY_CATEGORIES)[number];

const PRIVACY_DATA_KINDS = [
  'contacts',
  'messages',
  'customer',
  'health',
  'finance',
  'files',
  'technical',
  'creative',
  'public',
] as const;
export type PrivacyDataKind = (typeof PRIVACY_DATA_KINDS)[number];
/**
 * Takes the first six kinds, 'contacts' to 'files', so the order of the list above matters: a new
 * personal kind must go before 'technical', and the 6 must grow with it.
 */
export const PERSONAL_DATA_KINDS: readonly PrivacyDataKind[] = PRIVACY_DATA_KINDS.slice(0, 6);

type Texts<Lang extends string> = Partial<Record<Lang, string>>;

export interface PrivacyAvailability {
  available: boolean;
  reason: string | null;
}

interface PrivacyDeclaration {
  declared: boolean;
  data: PrivacyDataKind[];
  recommended: boolean;
}

export interface PrivacyModuleEntry {
  name: string;
  display_name: string;
  icon: string | null;
  enabled: boolean;
  example: Texts<'de' | 'en'> | null;
  privacy: PrivacyDeclaration | null;
  privacy_hint: Texts<'de' | 'en' | 'zh'> | null;
  category: string | null;
}

interface PrivacyMcpEntry {
  id: string;
  name: string;
  host: string;
  icon: string | null;
  owner_user_id: string | null;
  owner_name: string | null;
  enabled: boolean;
  example: Texts<'de' | 'en' | 'zh'> | null;
}

interface PrivacyShareGate {
  available: boolean;
  reason: string | null;
  available_from: string | null;
  url: string | null;
  dpa_version: number | null;
}

export interface PrivacySettings {
  enabled: boolean;
  /** Whether the privacy settings have been set up. Null if the service doesn't report it. */
  configured: boolean | null;
  auto_detect: boolean;
  images: boolean;
  categories: Record<PrivacyCategory, boolean>;
  modules: PrivacyModuleEntry[];
  mcp_servers: PrivacyMcpEntry[];
  /**
   * Tells a service that reports no servers from one that doesn't report them at all, since
   * mcp_servers is an empty list in both cases.
   */
  mcp_known: boolean;
  availability: { auto_detect: PrivacyAvailability; images: PrivacyAvailability };
  consent: { required: boolean; allowed: boolean; documents: string[] } | null;
  can_edit: boolean | null;
  feedback_share: boolean;
  feedback_share_changed: { at: string; by_name: string | null } | null;
  feedback_share_gate: PrivacyShareGate;
  /**
   * True if the service sent feedback_share as a boolean, whatever its value, so that false can be
   * told from not reported.
   */
  feedback_share_known: boolean;
  /** Whether this is an older service that supports only the main switch. */
  legacy: boolean;
}

/** Changed settings, in the format of the request. */
export interface PrivacyPatch {
  enabled?: boolean;
  auto_detect?: boolean;
  images?: boolean;
  feedback_share?: boolean;
  feedback_share_ack?: number;
  categories?: Partial<Record<PrivacyCategory, boolean>>;
  modules?: Record<string, boolean>;
  mcp_servers?: Record<string, { enabled: boolean }>;
}

/**
 * Gives null and not false for other values, so that `??` can move on to the next source while a
 * real false is kept.
 */
const boolOrNull = (value: unknown) => (typeof value === 'boolean' ? value : null);
const textOrNull = (value: unknown) => (typeof value === 'string' && value !== '' ? value : null);

/**
 * One real boolean in either field is enough. An empty object or an error body without these
 * fields gives false, so it can be told apart before normalizing, which would fill it with
 * defaults.
 */
export function isPrivacySettingsAnswer(answer: unknown): boolean {
  const { enabled, pseudonymization_enabled } = recordOf(answer);
  return typeof enabled === 'boolean' || typeof pseudonymization_enabled === 'boolean';
}

/**
 * Never rejects an answer: even an empty one gives full settings. The defaults differ by field:
 * images and categories are on unless they are exactly false, whereas auto_detect is off unless it
 * is truthy.
 */
export function normalizePrivacySettings(answer: unknown): PrivacySettings {
  const raw = recordOf(answer);
  const categories = recordOf(raw.categories);
  const availability = recordOf(raw.availability);
  // Newer fields take precedence over older ones: enabled: false with pseudonymization_enabled:
  // true gives false, because `??` skips only null and undefined. In the same way, a boolean
  // share_allowed overrides feedback_share. The categories are built from the known codes, so an
  // unknown code is dropped and a missing one is on. An auto_detect key with any value, even null,
  // marks the service as not legacy.
  return {
    enabled: boolOrNull(raw.enabled) ?? Boolean(raw.pseudonymization_enabled),
    configured: boolOrNull(raw.configured),
    auto_detect: Boolean(raw.auto_detect),
    images: raw.images !== false,
    categories: Object.fromEntries(
      PRIVACY_CATEGORIES.map((code) => [code, categories[code] !== false]),
    ) as PrivacySettings['categories'],
    modules: normalizePrivacyModules(raw.modules),
    mcp_servers: normalizePrivacyMcpServers(raw.mcp_servers),
    mcp_known: Array.isArray(raw.mcp_servers),
    availability: {
      auto_detect: availabilityOf(availability.auto_detect),
      images: availabilityOf(availability.images),
    },
    consent: consentOf(raw.consent),
    can_edit: boolOrNull(raw.can_edit),
    feedback_share: (boolOrNull(raw.share_allowed) ?? raw.feedback_share) === true,
    feedback_share_changed: changeOf(raw.feedback_share_changed),
    feedback_share_gate: gateOf(raw.feedback_share_gate),
    feedback_share_known: typeof raw.feedback_share === 'boolean',
    legacy: !('auto_detect' in raw),
  };
}

/**
 * A module counts as enabled unless the service says false. Examples keep empty texts, but hints
 * drop blank ones, so a hint of ' ' ends as an empty object and not as null.
 */
function normalizePrivacyModules(value: unknown): PrivacyModuleEntry[] {
  return objectsWith(value, 'name').map((raw) => ({
    name: raw.name as string,
    display_name: textOrNull(raw.display_name) ?? (raw.name as string),
    icon: typeof raw.icon === 'string' ? raw.icon : null,
    enabled: raw.enabled !== false,
    example: raw.example ? textsOf(raw.example, ['de', 'en'], () => true) : null,
    privacy: declarationOf(raw.privacy),
    privacy_hint: raw.privacy_hint
      ? textsOf(raw.privacy_hint, ['de', 'en', 'zh'], (text) => text.trim() !== '')
      : null,
    category: textOrNull(raw.category),
  }));
}

/**
 * The name falls back to the host and then to the id, so there is a label even for sparse entries:
 * { id: '1', host: 'h' } is named 'h'.
 */
function normalizePrivacyMcpServers(value: unknown): PrivacyMcpEntry[] {
  return objectsWith(value, 'id').map((raw) => ({
    id: raw.id as string,
    name: textOrNull(raw.name) ?? textOrNull(raw.host) ?? (raw.id as string),
    host: textOrNull(raw.host) ?? '',
    icon: textOrNull(raw.icon),
    owner_user_id: textOrNull(raw.owner_user_id),
    owner_name: textOrNull(raw.owner_name),
    enabled: raw.enabled !== false,
    example: raw.example ? textsOf(raw.example, ['de', 'en', 'zh'], (text) => text !== '') : null,
  }));
}

/**
 * Keeps the entries whose given field is a text, which is what makes the casts of name and id in
 * the callers valid. Anything but an array gives an empty list.
 */
const objectsWith = (value: unknown, textField: string): Fields[] =>
  Array.isArray(value) ? value.map(recordOf).filter((entry) => typeof entry[textField] === 'string') : [];

/**
 * Copies only the listed languages, and of these only texts that `keep` accepts. The result can be
 * an empty object, so callers can't take a non-null value as proof that there is a text.
 */
function textsOf<Lang extends string>(
  value: unknown,
  langs: Lang[],
  keep: (text: string) => boolean,
): Texts<Lang> {
  const raw = recordOf(value);
  const texts: Texts<Lang> = {};
  for (const lang of langs) {
    const text = raw[lang];
    if (typeof text === 'string' && keep(text)) texts[lang] = text;
  }
  return texts;
}

function availabilityOf(value: unknown): PrivacyAvailability {
  const raw = recordOf(value);
  const reason = textOrNull(raw.reason);
  // Without an explicit value, the reason decides: {} is available, { reason: 'pii_unavailable' }
  // isn't. An explicit null counts as given and means unavailable.
  return { available: raw.available === undefined ? reason === null : Boolean(raw.available), reason };
}

function consentOf(value: unknown): PrivacySettings['consent'] {
  // No consent object means that nothing was reported, which differs from an object whose fields
  // are missing: that one gives false, false and no documents.
  if (typeof value !== 'object' || value === null) return null;
  const { required, allowed, documents } = recordOf(value);
  return {
    required: Boolean(required),
    allowed: Boolean(allowed),
    documents: Array.isArray(documents) ? documents.filter((name) => typeof name === 'string') : [],
  };
}

function changeOf(value: unknown): PrivacySettings['feedback_share_changed'] {
  const { at, by } = recordOf(value);
  // A change without a time is dropped as a whole, while a missing author only leaves by_name
  // null.
  return typeof at === 'string' ? { at, by_name: textOrNull(recordOf(by).name) } : null;
}

/**
 * Unlike availabilityOf, this needs an explicit true: a missing gate is closed, so sharing isn't
 * offered to organisations whose service doesn't know it.
 */
function gateOf(value: unknown): PrivacyShareGate {
  const raw = recordOf(value);
  return {
    available: raw.available === true,
    reason: textOrNull(raw.reason),
    available_from: textOrNull(raw.available_from),
    url: textOrNull(raw.url),
    dpa_version: typeof raw.dpa_version === 'number' ? raw.dpa_version : null,
  };
}

/**
 * Null means that the module has no declaration at all, as opposed to one with declared: false.
 */
function declarationOf(value: unknown): PrivacyDeclaration | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null;
  const raw = value as Fields;
  // The set removes repeated kinds and keeps the order of their first appearance: ['public',
  // 'files', 'files', 'nonsense'] ends as ['public', 'files'] after the filter below.
  const named = new Set(Array.isArray(raw.data) ? raw.data : []);
  const data = [...named].filter((kind): kind is PrivacyDataKind => PRIVACY_DATA_KINDS.includes(kind));
  const declared = raw.declared !== false;
  // An undeclared module counts as personal even without any kinds, so that lacking information
  // leads to a recommendation. A boolean from the service, including false, still overrides this
  // result.
  const personal = !declared || data.some((kind) => PERSONAL_DATA_KINDS.includes(kind));
  return { declared, data, recommended: boolOrNull(raw.recommended) ?? personal };
}
