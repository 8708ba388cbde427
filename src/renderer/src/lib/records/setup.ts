/**
 * Describes a setup step, its progress and the app screen it can open. `type` and `state` also
 * allow any string, so the compiler accepts values outside the listed ones and code that branches
 * on them needs a default case. `kind` has a single value, which tells these actions apart from
 * other data.
 */
type SetupActionType =
  | 'create_org'
  | 'create_agent'
  | 'create_channel'
  | 'change_agent'
  | 'enable_privacy'
  | 'connect_module'
  | 'connect_mailbox'
  | 'connect_runtime';

/** The screen of the app that a setup step opens. */
export interface SetupFlow {
  screen: string;
  org_id?: string | null;
  module?: string;
  agent_id?: string;
  runtime?: string;
}

export interface SetupAction {
  kind: 'setup_action';
  id?: string;
  type: SetupActionType | string;
  state: 'pending' | 'running' | 'done' | 'dismissed' | 'failed' | string;
  side?: 'server' | 'client';
  editable?: string[];
  params?: Record<string, unknown>;
  result?: Record<string, unknown> | null;
  error?: { code?: string; message?: string } | null;
  open?: SetupFlow | null;
  decided_at?: string | null;
  completed_at?: string | null;
  opened_at?: string | null;
  title?: string;
  body?: string;
  org_id?: string | null;
  user_id?: string | null;
}
