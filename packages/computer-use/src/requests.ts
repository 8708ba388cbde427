import type { Refusal } from './refusal';

/** An agent's tool call for this computer, as the service sends it. */
export interface ToolRequest {
  tool_use_id: string;
  tool: string;
  /** From outside: whoever uses a value checks it. */
  args?: unknown;
  agent?: { id?: string; name?: string; os_access?: string };
  run_id?: string | null;
  session_id?: string | null;
  /** In seconds since 1970: the latest time to take the request. */
  expires_at?: number;
  /** In seconds since 1970: after it nobody waits for the answer. */
  deadline?: number;
  source?: string;
}

export type ToolArguments = Readonly<Record<string, unknown>>;

/** The answer to one request. */
export type ToolOutcome = { result: unknown } | { error: Refusal };
