/*
 * Turns failures into short German or English texts, in two separate ways. A `Failure` is reduced
 * to one kind by its status, message and path, and the kind picks a row with title, text and retry
 * flag from the catalog. The response of another server is a plain string instead: its message is
 * taken out of any JSON and tested against an ordered list of causes. What fits no rule gets a
 * general text or, if it's readable, the server's own message.
 */
import type { KitLanguage } from './language';

export interface Failure {
  /** HTTP status; 0 when the service could not be reached at all. */
  status?: number;
  message?: string;
  path?: string;
}

interface ErrorDescription {
  kind: ErrorKind;
  title: string;
  text: string;
  /** The service's own message or the status, for people who want details. Often empty. */
  detail: string;
  retry: boolean;
}

/** Title and text in German, then in English, and whether a retry can help. */
// biome-ignore format: a table
const CATALOG = {
  network: ['Keine Verbindung', 'Der Dienst ist gerade nicht zu erreichen. Prüfe deine Internetverbindung.', 'No connection', 'The service can’t be reached right now. Check your internet connection.', true],
  timeout: ['Das dauert zu lange', 'Der Dienst hat nicht rechtzeitig geantwortet. Versuche es gleich noch einmal.', 'This is taking too long', 'The service didn’t answer in time. Try again in a moment.', true],
  auth: ['Du bist abgemeldet', 'Melde dich neu an, dann geht es hier weiter.', 'You’re signed out', 'Sign in again to continue here.', false],
  forbidden: ['Kein Zugriff', 'Dafür fehlt dir die Berechtigung. Ein Admin deiner Organisation kann sie dir geben.', 'No access', 'You don’t have permission for this. An admin of your organization can grant it.', false],
  missing: ['Nicht gefunden', 'Das gibt es nicht mehr, oder du siehst es in diesem Bereich nicht.', 'Not found', 'This no longer exists, or you can’t see it from here.', false],
  tooLarge: ['Zu groß', 'Das ist mehr, als der Dienst auf einmal annimmt. Versuche es mit einer kleineren Datei oder weniger Text.', 'Too large', 'That’s more than the service accepts at once. Try a smaller file or less text.', false],
  tooMany: ['Etwas zu schnell', 'Das waren zu viele Anfragen auf einmal. Warte einen Moment und versuche es dann noch einmal.', 'A little too fast', 'That was too many requests at once. Wait a moment, then try again.', true],
  outdated: ['Zavi Bolm ist veraltet', 'Diese Version wird nicht mehr unterstützt. Aktualisiere die App, um weiterzumachen.', 'Zavi Bolm is out of date', 'This version is no longer supported. Update the app to continue.', false],
  server: ['Der Dienst hat ein Problem', 'Das liegt nicht an dir. Versuche es gleich noch einmal.', 'The service has a problem', 'It’s not you. Try again in a moment.', true],
  maintenance: ['Gleich wieder da', 'Der Dienst ist kurz nicht verfügbar. Versuche es in ein paar Minuten noch einmal.', 'Back in a moment', 'The service is briefly unavailable. Try again in a few minutes.', true],
  unknown: ['Das hat nicht geklappt', 'Versuche es noch einmal.', 'That didn’t work', 'Try again.', true],
} as const satisfies Record<string, readonly [string, string, string, string, boolean]>;

/**
 * Derived from the catalog, so a kind can't be used below without having its texts.
 */
type ErrorKind = keyof typeof CATALOG;

/**
 * Holds just the statuses that differ from the fallback in `kindOf`. 405 and 501 count as missing,
 * like 404, so `ErrorState` can present them as a feature that isn't offered.
 */
const BY_STATUS: Record<number, ErrorKind> = {
  0: 'network',
  // A successful response that couldn't be read.
  200: 'server',
  401: 'auth',
  403: 'forbidden',
  404: 'missing',
  405: 'missing',
  408: 'timeout',
  410: 'missing',
  413: 'tooLarge',
  426: 'outdated',
  429: 'tooMany',
  501: 'missing',
  502: 'maintenance',
  503: 'maintenance',
  504: 'timeout',
};

// The platforms' messages for requests without a response.
const NETWORK_WORDS =
  /failed to fetch|networkerror|load failed|econnre|enotfound|eai_again|net::err_|socket hang up/i;
/**
 * Covers 'timeout', 'time out', 'timed out' and the code ETIMEDOUT.
 */
const TIMEOUT_WORDS = /timed? ?out|etimedout/i;
// Standard status phrases aren't shown as details, since they only repeat the title.
const PHRASES =
  /^(http )?\d{3}$|^(bad request|unauthorized|forbidden|not found|method not allowed|request timeout|conflict|gone|payload too large|unprocessable (entity|content)|too many requests|internal server error|bad gateway|service unavailable|gateway timeout|upgrade required)\.?$/i;

/** Returns whether a message is only a standard status phrase, which doesn't help people. */
export const isStatusPhrase = (message: string): boolean => PHRASES.test(message.trim());

/**
 * Looks only at the start, so a sentence that mentions a tag further on still counts as text.
 */
const isMarkup = (text: string) => /^\s*<(!doctype|html|head|body|\?xml)/i.test(text);

/**
 * Picks the kind by the first rule that fits, so the order matters: the message is consulted
 * before the status table, but only where there is no real HTTP status.
 */
function kindOf({ status, message = '', path = '' }: Failure): ErrorKind {
  // Skipped if there is a status: a 500 whose message mentions ECONNREFUSED stays a problem of the
  // server, not of the person's connection.
  if (status === undefined && NETWORK_WORDS.test(message)) return 'network';
  // Accepts a missing status as well as 0. It has to run before the table, which would turn 0 with
  // 'timed out' into a network failure.
  if (!status && TIMEOUT_WORDS.test(message)) return 'timeout';
  if (status === undefined) return 'unknown';
  // A wrong password also results in 401, but then the service's own message is more useful.
  if (status === 401 && /\/auth\/(login|password|mfa|passkey|verify)/.test(path)) return 'unknown';
  // The table goes first, so 503 means maintenance, while 500 and 507 fall through to the server
  // kind and 409 or 422 to unknown.
  return BY_STATUS[status] ?? (status >= 500 ? 'server' : 'unknown');
}

/** Describes a failure to people. If its kind is "unknown", the failure's own message may say more. */
export function describeError(failure: Failure, language: KitLanguage): ErrorDescription {
  const kind = kindOf(failure);
  // Must follow the column order of the catalog. The four texts are all strings, so the compiler
  // wouldn't notice a swap.
  const [titleDe, textDe, titleEn, textEn, retry] = CATALOG[kind];
  const message = (failure.message ?? '').trim();
  // Keeps a message as detail only if it's short and says more than its status: an HTML page, 'Bad
  // Gateway' or 301 characters give an empty string.
  const said =
    message && !isMarkup(message) && !PHRASES.test(message) && message.length <= 300 ? message : '';
  // Without a status this is 0, so the branch for 500 and above can't apply.
  const { status = 0 } = failure;
  let detail = '';
  // A refusal shows the service's reason or nothing, while a server error falls back to the
  // number: 500 with an HTML page gives '500'. A 501 counts as missing and gets no detail.
  if (kind === 'forbidden' || kind === 'tooLarge') detail = said;
  else if (status >= 500 && kind !== 'missing') detail = said || String(status);
  return {
    kind,
    title: language === 'de' ? titleDe : titleEn,
    text: language === 'de' ? textDe : textEn,
    detail,
    retry,
  };
}

// biome-ignore format: a table
const REMOTE_CAUSES: [RegExp, string, string][] = [
  [/\b401\b|unauthori[sz]ed|invalid[_ ](token|grant|api key|credentials)|bad credentials/i, 'Der Server nimmt die Anmeldung nicht an. Prüfe den Zugang.', 'The server doesn’t accept the sign-in. Check the credentials.'],
  [/\b403\b|forbidden|insufficient[_ ](scope|permission)/i, 'Dem Zugang fehlt eine Berechtigung.', 'The account lacks a permission.'],
  [/\b404\b|not found/i, 'Unter dieser Adresse antwortet nichts Passendes.', 'Nothing suitable answers at this address.'],
  [/\b429\b|rate limit|too many requests/i, 'Der Server bremst gerade. Versuche es später noch einmal.', 'The server is slowing us down. Try again later.'],
  [/enotfound|eai_again|getaddrinfo|name not resolved/i, 'Die Adresse gibt es nicht. Prüfe die Schreibweise.', 'The address doesn’t exist. Check the spelling.'],
  [/econnrefused|econnreset|socket hang up|failed to fetch|unreachable/i, 'Der Server ist nicht zu erreichen.', 'The server can’t be reached.'],
  [/time(d)? ?out|etimedout/i, 'Der Server hat nicht rechtzeitig geantwortet.', 'The server didn’t answer in time.'],
  [/certificate|self.signed|ssl|tls/i, 'Das Zertifikat des Servers stimmt nicht.', 'The server’s certificate isn’t valid.'],
  [/\b50\d\b|internal server error/i, 'Der Server hat selbst ein Problem.', 'The server itself has a problem.'],
];

/**
 * Returns the innermost message of a JSON response, or the response unchanged if it isn't JSON,
 * can't be parsed or leads to no string.
 */
function messageInside(raw: string): string {
  // Saves the parser from plain text, which is the other common form of response.
  if (!/^\s*[{[]/.test(raw)) return raw;
  try {
    let value: unknown = JSON.parse(raw);
    // Servers nest their messages in different ways. Four levels are enough.
    for (let depth = 0; depth < 4 && value && typeof value === 'object'; depth++) {
      // Each round goes one level deeper, and a string ends the loop.
      // `{"error":{"message":"Mailbox is full"}}` takes two rounds: first `error`, then `message`.
      // Of an array, only the first entry counts.
      const record = value as Record<string, unknown>;
      value = Array.isArray(value)
        ? value[0]
        : (record.error_description ?? record.message ?? record.detail ?? record.error ?? record.errors);
    }
    return typeof value === 'string' ? value : raw;
  } catch {
    return raw;
  }
}

/** Turns the error response of another server into a text for people and the raw details. */
export function readRemoteError(answer: string, language: KitLanguage): { text: string; detail: string } {
  const raw = answer.trim();
  const german = language === 'de';
  if (!raw)
    return {
      text: german ? 'Der Server hat keinen Grund genannt.' : 'The server gave no reason.',
      detail: '',
    };
  const message = messageInside(raw).trim();
  // The first match wins, so the order of the causes matters. The pattern sees the extracted
  // message, not the whole JSON, whose other fields could match by chance.
  const cause = REMOTE_CAUSES.find(([pattern]) => pattern.test(message));
  if (cause) return { text: german ? cause[1] : cause[2], detail: raw };
  // Long, multi-line or HTML answers aren't fit as a text and only appear as detail.
  const readable = !isMarkup(message) && message.length <= 200 && !message.includes('\n');
  // Leaves the detail empty if the message was the entire response, so that it isn't shown twice.
  if (readable) return { text: message, detail: message === raw ? '' : raw };
  return {
    text: german ? 'Der Server hat mit einem Fehler geantwortet.' : 'The server answered with an error.',
    detail: raw,
  };
}
