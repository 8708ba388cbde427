/*
 * Checks modules from two sides: `readModule` for the connection, with its fields, checks and
 * notices, and `readAgentModule` for what one agent may use of it. Both drop a module without a
 * usable name. Where false and unknown differ, `exactly('boolean')` leaves an unusable value out
 * instead of turning it into false.
 */
import type {
  AgentModule,
  ModuleCheck,
  ModuleField,
  ModuleLocalLink,
  ModuleRecord,
  ModuleSecretProbe,
  PrivacyNoticeInfo,
} from '@/lib/records/modules';
import { exactly, flag, id, list, number, oneOf, or, orNull, record, text, time } from './reader';

const readNamed = record<{ id: string; name: string }>({ id, name: text }, {});

/**
 * Turns other values into text, so 8080 becomes "8080". Booleans stay booleans. Null is returned
 * as it is, and so stays null in the record instead of being cleared.
 */
const readValue = (value: unknown) =>
  typeof value === 'boolean' || value === null || value === undefined ? value : String(value);

const readField = record<ModuleField>(
  { key: id, label: text, type: text },
  {
    description: text,
    required: flag,
    secret: flag,
    has_value: flag,
    value: readValue,
    placeholder: text,
    file_accept: text,
  },
);

/**
 * A check counts as passed only if `ok` is literally true. A missing or invalid time becomes an
 * empty text.
 */
export const readModuleCheck = record<ModuleCheck>(
  { ok: flag, checked_at: time },
  { tool: text, tools_count: number, duration_ms: number, error: orNull(text) },
);

/**
 * All fields are optional, so any record is accepted, even an empty one.
 */
const readLocalLink = record<ModuleLocalLink>(
  {},
  {
    // Ways to connect that this version of the page doesn't know are dropped.
    way: (value) => (value === 'desktop' || value === 'token' ? value : undefined),
    device_id: text,
    device_name: text,
    account: text,
    vaults: list(record<{ id: string; title: string }>({ id, title: text }, {})),
  },
);

export const readSecretProbe = record<ModuleSecretProbe>(
  { field: oneOf('password', 'username', 'totp'), item_title: text, has_website: flag },
  {},
);

const readNoticeInfo = record<PrivacyNoticeInfo>(
  { available: flag },
  {
    required: flag,
    hash: orNull(text),
    url: orNull(text),
    provider: orNull(record<{ type: string; name: string }>({ type: text, name: text }, {})),
    accepted: orNull(
      record<{ user?: string | null; org?: string | null }>({}, { user: orNull(text), org: orNull(text) }),
    ),
  },
);

/**
 * Used for `retired` and `reconnect`, which treat a value that isn't a record differently.
 */
const readMessage = record<{ message: string }>({ message: text }, {});

/**
 * `retired: true` becomes a record with an empty message, so the module still counts as retired.
 * `reconnect: true` becomes null, as there is no fallback. An unknown `source` becomes `user`, but
 * null stays null.
 */
export const readModule = record<ModuleRecord>(
  {
    module_name: id,
    display_name: text,
    description: text,
    // Unknown kinds count as `oauth`, because the person can sign in to those in the browser.
    auth: oneOf<ModuleRecord['auth']>('oauth', 'credentials', 'none'),
    status: text,
    connected: flag,
    fields: list(readField),
    agents: list(readNamed),
  },
  {
    category: orNull(text),
    icon: orNull(text),
    manual: flag,
    source: orNull(oneOf<'user' | 'org'>('user', 'org')),
    via: orNull(text),
    org_active: exactly('boolean'),
    retired: orNull(or(readMessage, { message: '' })),
    pre_install_url: orNull(text),
    local: orNull(readLocalLink),
    check: orNull(readModuleCheck),
    updated_at: orNull(text),
    privacy_notice: orNull(readNoticeInfo),
    reconnect: orNull(readMessage),
  },
);

const readEvent = record<AgentModule['events'][number]>(
  { event_type: id, label: text, subscribed: flag },
  {},
);

/**
 * A tool counts as blocked only if the service says so with a literal true.
 */
const readTool = record<AgentModule['tools'][number]>(
  { name: id, blocked: flag },
  { label: text, description: text },
);

/**
 * `retired` is a plain boolean here: a record with a message becomes true. Null ends up as
 * undefined, as in other optional fields without `orNull`.
 */
export const readAgentModule = record<AgentModule>(
  {
    module_name: id,
    display_name: text,
    enabled: flag,
    connected: flag,
    events: list(readEvent),
    polling: list(readEvent),
    tools: list(readTool),
  },
  {
    icon: orNull(text),
    kind: text,
    description: orNull(text),
    available: exactly('boolean'),
    unavailable_reason: orNull(text),
    check_error: orNull(text),
    org_active: exactly('boolean'),
    retired: Boolean,
    status_unknown: flag,
  },
);
