/*
 * Gives route handlers one object for the request, its service and its user, and checks input on
 * demand. The raw body and query stay unparsed until a handler passes a schema to `body` or
 * `query`; both go through `check`, so their errors have the same shape. The accessors throw
 * instead of returning empty results, and the caller that runs the handler turns those errors into
 * replies.
 */
import type { IncomingMessage } from 'node:http';
import type { z } from 'zod';
import type { Service } from '../hosted-service';
import type { User } from '../world/types';
import { notFound, ServiceError } from './errors';

/** Invalid input. Clients receive its problems as `{ detail: [{ loc, msg }] }`. */
export class InvalidInput extends Error {
  /**
   * The message is fixed; the details are in `problems`, which the answer sends with status 422.
   */
  constructor(readonly problems: { loc: (string | number)[]; msg: string }[]) {
    super('Invalid input');
  }
}

/**
 * Returns the schema's output, so defaults and conversions are applied. `where` goes in front of
 * each path: a problem with the first entry of `to` in a body gets the location `['body', 'to',
 * 0]`. Array indexes stay numbers, and other keys become strings.
 */
function check<T extends z.ZodType>(schema: T, value: unknown, where: string): z.output<T> {
  const result = schema.safeParse(value);
  if (result.success) return result.data;
  throw new InvalidInput(
    result.error.issues.map((issue) => ({
      loc: [where, ...issue.path.map((part) => (typeof part === 'number' ? part : String(part)))],
      msg: issue.message,
    })),
  );
}

/** A request, with everything that its handler needs. */
export class Call {
  /**
   * `org` arrives already resolved and checked, so handlers should use it instead of reading the
   * header again.
   */
  constructor(
    readonly service: Service,
    readonly request: IncomingMessage,
    readonly params: Record<string, string>,
    private readonly search: URLSearchParams,
    readonly raw: Buffer,
    private readonly signedIn: User | null,
    /** The organisation in which the request takes place. Null means the personal context. */
    readonly org: string | null,
    readonly token: string | null,
  ) {}

  get world() {
    return this.service.world;
  }

  /**
   * Never null for the handler: on a public route without a sign-in, reading it throws a 401.
   * Handlers that also serve guests must not touch it in that case.
   */
  get user(): User {
    if (!this.signedIn) throw new ServiceError(401, 'unauthorized', 'Not signed in');
    return this.signedIn;
  }

  /**
   * An empty value counts as missing too.
   */
  param(name: string): string {
    const value = this.params[name];
    if (!value) throw notFound();
    return value;
  }

  /**
   * Values arrive as strings, so a schema for numbers has to convert them. If a name is repeated,
   * the last value wins: `a=1&a=2` gives `{ a: '2' }`. Use `queryAll` to get both.
   */
  query<T extends z.ZodType>(schema: T): z.output<T> {
    return check(schema, Object.fromEntries(this.search), 'query');
  }

  queryAll(name: string): string[] {
    return this.search.getAll(name);
  }

  /**
   * A missing body is checked as an empty object, so a schema whose fields are all optional
   * accepts it, and a required field is reported by name.
   */
  body<T extends z.ZodType>(schema: T): z.output<T> {
    let value: unknown = {};
    if (this.raw.length) {
      try {
        value = JSON.parse(this.raw.toString('utf8'));
      } catch {
        // Malformed JSON becomes an input error with the same shape as a schema problem, so the
        // client gets a 422 and not a 500.
        throw new InvalidInput([{ loc: ['body'], msg: 'JSON decode error' }]);
      }
    }
    return check(schema, value, 'body');
  }

  /**
   * Uses the host that the client addressed, so links built from it contain the right port even if
   * the port was chosen freely.
   */
  get origin(): string {
    return `http://${this.request.headers.host}`;
  }

  /**
   * The query parameter beats the header, and only the start of the text counts: "en-GB,de" gives
   * English, while "de,en;q=0.8" and a missing value give German.
   */
  get lang(): 'de' | 'en' {
    const asked = this.search.get('lang') ?? this.request.headers['accept-language'] ?? '';
    return String(asked).toLowerCase().startsWith('en') ? 'en' : 'de';
  }
}
