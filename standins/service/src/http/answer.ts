/*
 * Turns one HTTP request into one answer. A request passes through the sign-in lookup, the
 * switches that can delay, hold or replace an answer, the route table, the access check and the
 * choice of organisation before its handler runs with a `Call`. Whatever the handler returns or
 * throws becomes a `Reply`, so logging and headers are handled in one place at the end. Paths
 * under `/_standin/` skip the switches' rules, the dead state and the log, so they still work
 * while the service plays dead.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Service } from '../hosted-service';
import { routes } from '../routes/table';
import type { User } from '../world/types';
import { Call, InvalidInput } from './call';
import { forbidden, ServiceError } from './errors';
import { Reply } from './reply';
import { type Match, matcher } from './route';

/**
 * 20,971,520 bytes. A body of exactly this size is still accepted. The message in `failure` names
 * the same limit in two languages and has to change with it.
 */
const MAX_BYTES = 20 * 1024 * 1024;
/**
 * Built once when the module loads, so all requests share one matcher.
 */
const find = matcher(routes);

/** The application's page is loaded from `file://`, so its requests have the origin "null". */
const CORS = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
  'access-control-allow-headers':
    'Authorization, Content-Type, Accept, Accept-Language, X-Bolm-Org, X-Zavi-Features, X-Zavi-Client, X-Bolm-Client, X-Bolm-Lang',
  'access-control-max-age': '600',
};

/**
 * Collects the whole body in memory. An empty body gives an empty buffer, which `Call.body` later
 * treats as an empty object.
 */
async function readBody(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = [];
  // Counts all bytes, including those that are dropped, because the check after the loop needs the
  // full size to tell a body that is too large from one that fits.
  let size = 0;
  for await (const part of request) {
    size += part.length;
    // Keep reading beyond the limit: to the client, a response during its upload looks like a lost connection.
    if (size <= MAX_BYTES) parts.push(part);
  }
  // Thrown only once the upload has ended. Without this check, the handler would receive a body
  // cut off at the limit.
  if (size > MAX_BYTES) throw new TooLarge();
  return Buffer.concat(parts);
}

/**
 * Carries no data; its type alone lets `failure` choose status 413.
 */
class TooLarge extends Error {}

/**
 * Finds the organisation for a request, with null for the personal context. Without the header,
 * the user's current organisation applies, and neither the switch nor the membership check is
 * consulted. With it, "personal" becomes null and any other value is taken as an id; both then
 * have to pass the check.
 */
function contextOf(service: Service, request: IncomingMessage, user: User | null): string | null {
  const asked = request.headers['x-bolm-org'];
  if (!user) return null;
  if (typeof asked !== 'string') return user.currentOrg;
  const org = asked === 'personal' ? null : asked;
  if (service.switches.refuseOrgs || !service.world.belongs(user.id, org)) {
    throw forbidden('org_forbidden', 'You are not a member of this organization.');
  }
  return org;
}

/**
 * Returns normally if the user may use the route and throws otherwise. Any access value other than
 * "public" requires a signed-in user, and "verified" also requires a confirmed email address. The
 * sign-in check comes first because the second one reads the user.
 */
function allow(match: Match, user: User | null) {
  const { access } = match.route;
  if (access === 'public') return;
  if (!user) throw new ServiceError(401, 'unauthorized', 'Not signed in');
  if (access === 'verified' && !user.emailVerified) {
    throw forbidden('email_unverified', 'Please confirm your email address first.');
  }
}

/**
 * Maps errors to replies. Expected errors keep their own status and details; anything else is
 * printed to the console, and the client gets only a general 500. A `URIError` is what JavaScript
 * throws when it decodes a malformed escape such as "%E0%A4%A" in a path.
 */
function failure(error: unknown): Reply {
  if (error instanceof ServiceError) return Reply.json(error.status, error.body);
  if (error instanceof InvalidInput) return Reply.json(422, { detail: error.problems });
  if (error instanceof TooLarge) {
    return Reply.json(413, {
      detail: 'Die Datei ist zu groß (höchstens 20 MB). / The file is too large (20 MB at most).',
    });
  }
  if (error instanceof URIError) return Reply.json(400, { detail: 'Bad path' });
  console.error(error);
  return Reply.json(500, { detail: 'Internal Server Error' });
}

/**
 * Lets handlers return plain values. A `Reply` passes through unchanged and undefined means 204,
 * but null is a value and is sent as JSON with status 200.
 */
function toReply(result: unknown): Reply {
  if (result instanceof Reply) return result;
  if (result === undefined) return new Reply(204, '', 'text/plain');
  return Reply.json(200, result);
}

export async function answerRequest(service: Service, request: IncomingMessage, response: ServerResponse) {
  // Taken before any delay or hold, so the logged duration includes them.
  const started = Date.now();
  const method = request.method ?? 'GET';
  const target = request.url ?? '/';
  // The base only makes the relative target parsable; just the path and the query are used.
  const url = new URL(target, 'http://localhost');
  // Preflight requests are answered before everything else, so they use up no rule, need no
  // sign-in and don't appear in the log.
  if (method === 'OPTIONS') return void response.writeHead(204, CORS).end();

  // Starts empty so that the log has a value even if reading the body fails, as it does for one
  // that is too large.
  let raw: Buffer = Buffer.alloc(0);
  const token = request.headers.authorization?.replace(/^Bearer /i, '') ?? null;
  const user = service.accounts.userOf(token);
  const isControl = url.pathname.startsWith('/_standin/');
  // Reads `raw` when it is called, not when it is defined, so the entry holds the body once it has
  // been read.
  const log = (status: number) => {
    if (isControl) return;
    const entry = { method, url: target, headers: request.headers, raw };
    service.log.add(entry, status, Date.now() - started, user?.handle ?? '');
  };

  // Chosen before the body is read. The same rule then governs the delay, the hold and the failure
  // before the handler, and the late answer after it.
  const rule = isControl
    ? null
    : service.switches.take(method, url.pathname, String(request.headers['x-bolm-org'] ?? ''));
  let reply: Reply;
  try {
    raw = await readBody(request);
    if (rule?.delay) await sleep(rule.delay);
    if (rule?.held === 'request') await service.switches.hold();
    // Checked after the delay and the hold, so a request that was waiting when the service went
    // dead is cut off too. The client gets no HTTP answer at all, and the log shows status 0.
    if (service.switches.dead && !isControl) {
      log(0);
      return void request.socket.destroy();
    }
    // A planned failure replaces routing altogether, so the handler doesn't run and changes
    // nothing. Without `html` or `body`, a status of 503 gives `{ detail: 'HTTP 503' }`.
    if (rule?.fail) {
      const { status, html, body } = rule.fail;
      reply =
        html === undefined
          ? Reply.json(status, body ?? { detail: `HTTP ${status}` })
          : Reply.html(status, html);
    } else {
      // The result is a match, the word "method" for a 405, or a falsy value for a 404. The word
      // has to be tested first, because it is truthy like a match.
      const match = find(method, url.pathname);
      if (match === 'method') reply = Reply.json(405, { detail: 'Method Not Allowed' });
      else if (!match) reply = Reply.json(404, { detail: 'Not Found' });
      else {
        // Must come before `contextOf`, which returns null for a missing user and would not reject
        // the request.
        allow(match, user);
        // Public routes get no organisation even if the client names one, so a header that no
        // longer fits can't block them.
        const org = match.route.access === 'public' ? null : contextOf(service, request, user);
        const call = new Call(service, request, match.params, url.searchParams, raw, user, org, token);
        reply = toReply(await match.route.handle(call));
      }
    }
  } catch (error) {
    reply = failure(error);
  }
  // Here the handler has already run, so its changes are in place while the client still waits.
  // This differs from `delay`, which waits before the handler.
  if (rule?.late) await sleep(rule.late);
  if (rule?.held === 'answer') await service.switches.hold();
  log(reply.status);
  // A 204 has no body, so it needs no content type and gets just the shared headers.
  const headers = reply.status === 204 ? CORS : { ...CORS, 'content-type': reply.type, ...reply.headers };
  // Node's own date header ignores a clock that a test has set.
  response.setHeader('date', new Date().toUTCString());
  response.writeHead(reply.status, headers).end(reply.status === 204 ? undefined : reply.body);
}
