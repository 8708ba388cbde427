import type { Fields } from 'bolm-ui/fields';
import { withdrawError } from 'bolm-ui/toast';

/** There was no response: the page is offline, the service is unreachable, or the request was never sent. */
export const NO_RESPONSE = 0;
/** The error message if a request timed out. */
export const TIMED_OUT_TEXT = 'timed out';
/** The caller aborted the request. */
export const ABORTED = -1;

/** The request succeeded, but its response can't be read. */
export const UNREADABLE = 200;

/** The service's error code if the person has no access to the organisation of a request. */
export const ORG_FORBIDDEN = 'org_forbidden';

/** The error with which every failed request to the service ends. */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** The id of an agent that was created before the failure. A retry must not create another one. */
  createdAgentId?: string;
  /** Identifies the request by its context, method, path and body. */
  request?: string;

  constructor(
    /** The HTTP status, {@link NO_RESPONSE}, {@link ABORTED} or {@link UNREADABLE}. */
    readonly status: number,
    message: string,
    /** The path with its query, without the address of the service. */
    readonly path?: string,
    readonly detail?: Fields,
    readonly data?: Fields | null,
  ) {
    super(message);
  }

  get code(): string | undefined {
    for (const code of [this.detail?.code, this.data?.code]) if (typeof code === 'string') return code;
    return undefined;
  }

  /** Whether the service refused the request. After any other failure, it may have carried the request out. */
  get refused(): boolean {
    return this.status >= 400 && this.status < 500;
  }

  /** Whether the request timed out. An immediate retry could take as long again. */
  get timedOut(): boolean {
    return this.status === NO_RESPONSE && this.message === TIMED_OUT_TEXT;
  }

  /** Whether the service doesn't support the feature. */
  get isMissing(): boolean {
    return this.status === 404 || this.status === 405 || this.status === 501;
  }

  get isAuth(): boolean {
    return this.status === 401;
  }

  get emailUnverified(): boolean {
    return this.status === 403 && this.code === 'email_unverified';
  }

  get orgForbidden(): boolean {
    return this.status === 403 && this.detail?.code === ORG_FORBIDDEN;
  }

  get legalConsentRequired(): boolean {
    return this.status === 403 && this.code === 'legal_consent_required';
  }

  get privacyRequired(): 'required' | 'unavailable' | null {
    if (this.status !== 428) return null;
    if (this.code === 'module_privacy_required') return 'required';
    return this.code === 'module_privacy_unavailable' ? 'unavailable' : null;
  }
}

export function toApiError(failure: unknown): ApiError {
  if (failure instanceof ApiError) return failure;
  return new ApiError(NO_RESPONSE, failure instanceof Error ? failure.message : String(failure));
}

/** Removes the error about an earlier attempt: the change has been made, although this request failed too. */
function withdrawEarlierError(failure: unknown): void {
  const { request } = toApiError(failure);
  if (request) withdrawError(request);
}

/** For deletions: ignores a 404, because the object is already deleted. Throws any other failure. */
export function throwUnlessGone(failure: unknown): void {
  if (toApiError(failure).status !== 404) throw failure;
  withdrawEarlierError(failure);
}

const SOON_MS = 15_000;

/** Limits the time of a second request if the first one timed out. After that time, throws the first one's failure. */
async function soonAfter<T>(failure: unknown, asked: Promise<T>): Promise<T> {
  if (!toApiError(failure).timedOut) return asked;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(reject, SOON_MS, failure);
  });
  return Promise.race([asked, limit]).finally(() => clearTimeout(timer));
}

/** Deletes something, with one retry if the service didn't refuse. Deleting twice does no harm. */
export async function deleteWithRetry<T>(remove: () => Promise<T>): Promise<T | undefined> {
  try {
    return await remove().catch((failure) => {
      if (toApiError(failure).refused) throw failure;
      return soonAfter(failure, remove());
    });
  } catch (failure) {
    throwUnlessGone(failure);
    return undefined;
  }
}

/**
 * For changes that can't simply be repeated: throws the failure unless `happened` finds that the change was made. The
 * response to this attempt or to an earlier one may have been lost.
 */
export async function throwUnlessDone(
  failure: unknown,
  happened: () => Promise<boolean>,
): Promise<undefined> {
  if (!(await soonAfter(failure, happened()).catch(() => false))) throw failure;
  withdrawEarlierError(failure);
}

/** Returns the status and path of a failed request. Lists store them with the error text. */
export function errorOrigin(failure: unknown): { status: number; path: string } {
  const { status, path } = toApiError(failure);
  return { status, path: path ?? '' };
}
