/** A response for handlers that need more than status 200 with JSON. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body: string | Uint8Array,
    readonly type: string,
    readonly headers: Record<string, string> = {},
  ) {}

  static json(status: number, value: unknown) {
    return new Reply(status, JSON.stringify(value), 'application/json');
  }

  static html(status: number, body: string, headers: Record<string, string> = {}) {
    return new Reply(status, body, 'text/html; charset=utf-8', headers);
  }
}
