/** The state of the person's account with an external AI provider, on which their agents can run. */
export interface RuntimeStatus {
  state:
    | 'not_connected'
    | 'starting'
    | 'awaiting_login'
    | 'awaiting_code'
    | 'connected'
    | 'error'
    | (string & {});
  error?: string | null;
  auth_url?: string | null;
  login?: { user_code: string; verification_url: string; expires_in: number } | null;
  account?: { email?: string | null; subscription?: string | null } | null;
  pseudonymization?: string | null;
}
