import type { TextKey } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';

/** The purpose of the passkey page in the browser, with the data that the page needs. */
type PasskeyRequest =
  { mode: 'login'; challenge: string; challengeToken?: string } | { mode: 'register'; ticket: string };

type PasskeyMode = PasskeyRequest['mode'];

type PasskeyFlowResult =
  { mode: PasskeyMode; code: string; error?: undefined } | { mode: PasskeyMode; error: string };

export interface PasskeyFlow {
  result: Promise<PasskeyFlowResult>;
  cancel: () => void;
  /** Reopens the passkey page in the browser, in case the person has closed it. */
  reopen: () => void;
}

const PASSKEY_FLOW_TIMEOUT_MS = 300_000;

/** Returns the passkey page's URL. The data for the page is after the "#", so that it reaches no server and no log. */
function passkeyPageUrl(apiBase: string, lang: string, request: PasskeyRequest): string {
  const asked = new URLSearchParams({ mode: request.mode });
  if (request.mode === 'register') asked.set('ticket', request.ticket);
  else {
    asked.set('cc', request.challenge);
    if (request.challengeToken) asked.set('ct', request.challengeToken);
  }
  return `${apiBase.replace(/\/+$/, '')}/auth/passkey?lang=${lang}#${asked}`;
}

/** Reads the result from the link that the passkey page opens when it is done. Returns null for any other link. */
function parsePasskeyLink(link: string): PasskeyFlowResult | null {
  const found = /^zavi-bolm:\/\/auth\/passkey(?:\?(.*))?$/is.exec(link);
  if (!found) return null;
  const answer = new URLSearchParams(found[1] ?? '');
  const mode = answer.get('mode') === 'register' ? 'register' : 'login';
  const code = answer.get('code');
  return code ? { mode, code } : { mode, error: answer.get('error') || 'cancelled' };
}

/** Opens the passkey page in the system browser, which has the passkeys. The page returns its result by a deep link. */
export function startPasskeyBrowserFlow(apiBase: string, lang: string, request: PasskeyRequest): PasskeyFlow {
  const { mode } = request;
  const url = passkeyPageUrl(apiBase, lang, request);
  let resolve: (answer: PasskeyFlowResult) => void;
  const result = new Promise<PasskeyFlowResult>((settle) => {
    resolve = settle;
  });
  let ended = false;
  const end = (answer: PasskeyFlowResult) => {
    if (ended) return;
    ended = true;
    clearTimeout(timer);
    unsubscribe?.();
    resolve(answer);
  };
  const timer = setTimeout(() => end({ mode, error: 'expired' }), PASSKEY_FLOW_TIMEOUT_MS);
  const unsubscribe = getBridge()?.onDeepLink((link) => {
    const answer = parsePasskeyLink(link);
    if (answer?.mode === mode) end(answer);
  });
  const open = () => {
    const bridge = getBridge();
    if (bridge) void bridge.openExternal(url);
    else window.open(url, '_blank', 'noopener');
  };
  open();
  return {
    result,
    cancel: () => end({ mode, error: 'cancelled' }),
    reopen: () => {
      if (!ended) open();
    },
  };
}

const ERROR_KEYS: Record<string, TextKey> = {
  cancelled: 'passkey.cancelled',
  unknown: 'passkey.unknown',
  passkey_unknown: 'passkey.unknown',
  unsupported: 'passkey.unsupported',
  exists: 'passkey.exists',
  passkey_exists: 'passkey.exists',
  expired: 'passkey.expired',
  code_expired: 'passkey.expired',
  challenge_expired: 'passkey.expired',
  flow_expired: 'passkey.expired',
};

/** Returns the text for an error code of the passkey page or of the service. */
export const passkeyErrorKey = (code: string): TextKey =>
  (Object.hasOwn(ERROR_KEYS, code) && ERROR_KEYS[code]) || 'passkey.failed';
