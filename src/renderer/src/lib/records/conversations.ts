export interface ContextUsage {
  agent_id: string;
  context_tokens: number | null;
  context_window?: number | null;
  percent?: number | null;
  reset_at?: string | null;
  /** The number of tokens at which the agent automatically summarises the conversation. */
  compress_at?: number | null;
  last_run_at?: string | null;
}
