import type { Refusal } from './refusal';

/** An agent's tool call for this computer, as the service sends it. */
export interface ToolRequest {
  tool_use_id: string;
  tool: string;
  /** Not validated: check each value before using it. */
  args?: unknown;
  agent?: { id?: string; name?: string; os_access?: string };
  run_id?: string | null;
  session_id?: string | null;
  /** In seconds since 1970. The request must not start after this time. */
  expires_at?: number;
  /** In seconds since 1970. After this time the agent no longer waits for the result. */
  deadline?: number;
  source?: string;
}

export type ToolArguments = Readonly<Record<string, unknown>>;

export type ToolOutcome = { result: unknown } | { error: Refusal };
