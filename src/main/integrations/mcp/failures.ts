/** The codes of failed calls for the service, which writes the text for the agent. */
export type CallFailure = 'not_running' | 'unknown_server' | 'unknown_tool' | 'timeout' | 'failed';

/** The reasons why a server can't be used, as the person sees them. */
export type ConnectProblem = 'auth_required' | 'timeout' | 'unreachable' | 'not_mcp';

const REQUEST_TIMEOUT = -32001;
const INVALID_PARAMS = -32602;

const TIMEOUT_WORDS = /time(d)? ?out/i;
const UNAUTHORISED_WORDS = /\b(401|403)\b|unauthori[sz]ed/i;
/** Matches errors that prove that the request never reached the server. */
const REFUSED = /ECONNREFUSED|EHOSTUNREACH|ENETUNREACH|ENOTFOUND|EAI_AGAIN|not connected/i;
const BROKEN =
  /ECONNRESET|EPIPE|UND_ERR_SOCKET|CONNECTION_CLOSED|fetch failed|connection closed|socket hang up|other side closed/i;

interface Failure {
  /** HTTP status of the server's response. */
  status?: number;
  code?: unknown;
  message: string;
}

/** Reads an error from the MCP library. The library throws its own errors and Node's, often as causes of others. */
function read(error: unknown): Failure {
  const chain: { code?: unknown; status?: unknown; message?: unknown }[] = [];
  for (let one = error; one instanceof Error && chain.length < 4; one = one.cause) chain.push(one);
  const [first = {}] = chain;
  const message = chain.flatMap((one) => [one.code, one.message]).join(' ');
  const named = /\(HTTP (\d{3})\)/.exec(message)?.[1];
  const status = [first.status, first.code, Number(named)].find(
    (value) => typeof value === 'number' && value >= 100 && value < 600,
  );
  return { status: status as number | undefined, code: first.code, message };
}

const isTimeout = ({ status, code, message }: Failure) =>
  code === 'timeout' ||
  code === 'REQUEST_TIMEOUT' ||
  code === REQUEST_TIMEOUT ||
  (!status && TIMEOUT_WORDS.test(message));

/** Returns whether the server no longer knows the session, for example after a restart. */
const isForgotten = ({ status, message }: Failure) =>
  status === 404 || (status === 400 && /session/i.test(message));

/** Returns whether the server itself sent this error. Its text may then be about the server's own connections. */
const isAnswer = ({ status, code }: Failure) =>
  status !== undefined || (typeof code === 'number' && code < 0);

/** Returns whether the call certainly hasn't run, so that it can be repeated safely. */
export function hasCertainlyNotRun(error: unknown): boolean {
  const failure = read(error);
  return isForgotten(failure) || (!isAnswer(failure) && REFUSED.test(failure.message));
}

/** Returns whether the connection is lost, so that a new one may help. */
export function lostConnection(error: unknown): boolean {
  const failure = read(error);
  return hasCertainlyNotRun(error) || (!isAnswer(failure) && BROKEN.test(failure.message));
}

export function classifyFailure(error: unknown): CallFailure {
  const failure = read(error);
  if (isTimeout(failure)) return 'timeout';
  const { code, message } = failure;
  if (code === INVALID_PARAMS && /tool/i.test(message) && /unknown|not found/i.test(message))
    return 'unknown_tool';
  return lostConnection(error) ? 'not_running' : 'failed';
}

export function connectProblem(error: unknown): ConnectProblem {
  const failure = read(error);
  const { status, message } = failure;
  // If there is an HTTP status, the text doesn't count: it may come from any web page.
  if (status ? status === 401 || status === 403 : UNAUTHORISED_WORDS.test(message)) return 'auth_required';
  if (isTimeout(failure)) return 'timeout';
  return !status && lostConnection(error) ? 'unreachable' : 'not_mcp';
}
