export interface ContextUsage {
  agent_id: string;
  context_tokens: number | null;
  context_window?: number | null;
  percent?: number | null;
  reset_at?: string | null;
  /** Token count from which the agent summarises by itself. */
  compress_at?: number | null;
  last_run_at?: string | null;
}
