/** An error that clients receive as `{ detail: { code, message, … } }`. */
export class ServiceError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly extra: Record<string, unknown> = {},
  ) {
    super(message);
  }

  /**
   * `extra` is spread last, so an extra entry named `code` or `message` replaces the standard one
   * in the reply, while the error's own fields stay as they were.
   */
  get body() {
    return { detail: { code: this.code, message: this.message, ...this.extra } };
  }
}

export const notFound = (what = 'Not found') => new ServiceError(404, 'not_found', what);
export const forbidden = (code: string, message: string) => new ServiceError(403, code, message);
