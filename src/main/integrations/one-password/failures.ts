/** The codes of failed requests. The service turns them into texts for agents, the page into texts for people. */
export type SecretCode =
  | 'not_connected'
  | 'bad_request'
  | 'not_found'
  | 'vault_not_allowed'
  | 'terminal_not_allowed'
  | 'ambiguous'
  | 'field_missing'
  | 'app_missing'
  | 'denied'
  | 'locked'
  | 'sdk_off'
  | 'failed';

export class Refusal extends Error {
  constructor(readonly code: SecretCode) {
    super(code);
  }
}

/**
 * Patterns that find the code for an error message of 1Password. The first match decides. The message itself isn't
 * passed on, because it may quote an item's content.
 */
const SIGNS: [SecretCode, RegExp][] = [
  ['app_missing', /native library is not available|desktop application not found|app_missing/],
  ['denied', /denied|declined|cancel|rejected|not authori[sz]ed by user|user dismissed/],
  ['locked', /locked|timed? ?out|expired/],
  [
    'sdk_off',
    /ipc operation failed|integration|not enabled|disabled|connection refused|econnrefused|no such file|pipe|socket|account.*not found|no account/s,
  ],
];

export function classifyError(error: unknown): SecretCode {
  if (error instanceof Refusal) return error.code;
  const text = error instanceof Error ? `${error.constructor.name} ${error.message}` : String(error);
  return SIGNS.find(([, signs]) => signs.test(text.toLowerCase()))?.[0] ?? 'failed';
}
