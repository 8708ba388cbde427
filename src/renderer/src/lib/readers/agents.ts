/*
 * Checks agents, their status, triggers and mailboxes, and the answer to installing a template.
 * The short and the detailed form of an agent share `AGENT` and `MORE`, so a field added there
 * reaches both. Nested readers keep damage local: a bad trigger or mailbox doesn't cost the agent.
 */
import { recordOf } from 'bolm-ui/fields';
import type {
  Agent,
  AgentDetail,
  AgentMailbox,
  AgentRuntime,
  AgentState,
  AgentStatus,
  AgentTrigger,
  TemplateInstallAnswer,
} from '@/lib/records/agents';
import { anything, flag, id, list, oneOf, or, orNull, record, text, time } from './reader';

/**
 * A state not listed here reads as `idle`. Null clears `updated_at`, but stays null in fields
 * wrapped in `orNull`.
 */
export const readStatus = record<AgentStatus>(
  { state: oneOf<AgentState>('idle', 'working', 'waiting', 'error', 'sleeping') },
  {
    current_activity: orNull(text),
    current_run_id: orNull(id),
    updated_at: time,
    claim: anything,
    waiting_for: anything,
    queued: anything,
  },
);

/**
 * The id is optional here, so a trigger with an unusable id loses the id but stays in the list.
 */
const readTrigger = record<AgentTrigger>(
  { type: text, is_active: (value) => value !== false },
  {
    id,
    module_name: orNull(text),
    event_type: orNull(text),
    config: recordOf,
    created_by: orNull(text),
    active: flag,
    name: orNull(text),
    channel_id: orNull(id),
  },
);

/** Services that support only one mailbox per agent send it without an id. */
export const readMailbox = record<AgentMailbox>(
  { id: text, address: text },
  { display_name: orNull(text), state: text, last_error: orNull(text), send_mode: text },
);

const AGENT = {
  id,
  name: text,
  slug: text,
  // Only a literal false makes an agent inactive. `flag` would turn a missing field into false.
  is_active: (value: unknown) => value !== false,
  status: or<AgentStatus>(readStatus, { state: 'idle' }),
};

/**
 * These fields stay missing if the service doesn't send them. For `runtime`, an unknown text
 * becomes `zavi`, while null becomes undefined.
 */
const MORE = {
  kind: text,
  job: orNull(text),
  instructions: orNull(text),
  suspended_reason: orNull(text),
  setup_done: flag,
  runtime: oneOf<AgentRuntime>('zavi', 'claude_code', 'codex'),
  model: orNull(text),
  icon: orNull(text),
  avatar_color: orNull(text),
  voice: orNull(text),
  voice_effective: orNull(text),
  os_access: oneOf<'off' | 'view' | 'control'>('off', 'view', 'control'),
  os_device_id: orNull(id),
  desktop_access: flag,
  device_access: list(text),
  environment_access: flag,
  runtime_model_label: orNull(text),
  runtime_model_note: orNull(text),
  triggers: list(readTrigger),
  mailbox: orNull(readMailbox),
  mailboxes: list(readMailbox),
  owner_id: orNull(id),
};

export const readTemplateInstall = record<TemplateInstallAnswer>(
  { agent: record<TemplateInstallAnswer['agent']>({ id, name: text }, {}) },
  {
    missing_modules: list(
      record<NonNullable<TemplateInstallAnswer['missing_modules']>[number]>(
        { module_name: id },
        { alternatives: list(id) },
      ),
    ),
  },
);

export const readAgent = record<Agent>(AGENT, MORE);
/**
 * Adds to `MORE` the fields that only the detailed form checks. `readAgent` would pass them on
 * unchecked.
 */
export const readAgentDetail = record<AgentDetail>(AGENT, {
  ...MORE,
  description: orNull(text),
  when_to_use: orNull(text),
  self_edit: flag,
  color: orNull(text),
});
