/*
 * Builds the reader for setup actions and for the app screen that an action can open. Nested
 * objects have readers of their own, wrapped in `orNull` because their types allow null.
 */
import { recordOf } from 'bolm-ui/fields';
import type { SetupAction, SetupFlow } from '@/lib/records/setup';
import { id, list, oneOf, orNull, record, text } from './reader';

/**
 * `screen` is read as an id, so an empty one isn't accepted.
 */
const readSetupFlow = record<SetupFlow>(
  { screen: id },
  { org_id: orNull(id), module: text, agent_id: text, runtime: text },
);

type SetupError = NonNullable<SetupAction['error']>;

/** Setup actions are written by agents, so every field is checked. */
export const readSetupAction = record<SetupAction>(
  {
    kind: oneOf('setup_action'),
    type: text,
    state: oneOf('pending', 'running', 'done', 'dismissed', 'failed'),
  },
  {
    id: text,
    // Any other value counts as missing, so no side is assumed.
    side: (value) => (value === 'server' || value === 'client' ? value : undefined),
    editable: list(id),
    params: recordOf,
    result: orNull(recordOf),
    error: orNull(record<SetupError>({}, { code: text, message: text })),
    open: orNull(readSetupFlow),
    decided_at: orNull(text),
    completed_at: orNull(text),
    opened_at: orNull(text),
    title: text,
    body: text,
    org_id: orNull(id),
    user_id: orNull(id),
  },
);
