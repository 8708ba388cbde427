import type { Fields } from 'bolm-ui/fields';
/** No answer at all: offline, host unreachable, or refused before the request left. */
export const NO_ANSWER = 0;
/** What a failure without an answer says when the line was neither alive nor dead. */
export const TIMED_OUT_TEXT = 'timed out';
/** The caller aborted the request. */
export const ABORTED = -1;

/** The service said yes, but what it sent can't be read. */
export const UNREADABLE = 200;

/** The code with which the service refuses the organisation that a request works in. */
export const ORG_FORBIDDEN = 'org_forbidden';

/** Every failure of a request to the service. */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** Set when an agent was created but setting it up failed: the agent exists, don't create another. */
  createdAgentId?: string;

  constructor(
    /** HTTP status, or {@link NO_ANSWER} or {@link ABORTED}; {@link UNREADABLE} is a failure too. */
    readonly status: number,
    message: string,
    /** The path with its query, without the base. */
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

  /** The service said no. After any other failure it may have done what was asked. */
  get refused(): boolean {
    return this.status >= 400 && this.status < 500;
  }

  /** Whoever asks again at once would wait as long. */
  get timedOut(): boolean {
    return this.status === NO_ANSWER && this.message === TIMED_OUT_TEXT;
  }

  /** The service lacks the feature. */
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
  return new ApiError(NO_ANSWER, failure instanceof Error ? failure.message : String(failure));
}

/** For deleting: somebody else was faster, or the answer to an earlier try got lost. */
export function orGone(failure: unknown): void {
  if (toApiError(failure).status !== 404) throw failure;
}

const SOON_MS = 15_000;

/** Whoever asks again because of a silence has waited already: soon it is the failure that they know. */
async function soonAfter<T>(failure: unknown, asked: Promise<T>): Promise<T> {
  if (!toApiError(failure).timedOut) return asked;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(reject, SOON_MS, failure);
  });
  return Promise.race([asked, limit]).finally(() => clearTimeout(timer));
}

/** Deleting twice does no harm: without a word from the service it is asked again. */
export async function removeSurely<T>(remove: () => Promise<T>): Promise<T | undefined> {
  try {
    return await remove().catch((failure) => {
      if (toApiError(failure).refused) throw failure;
      return soonAfter(failure, remove());
    });
  } catch (failure) {
    orGone(failure);
    return undefined;
  }
}

/**
 * For other changes: the service may have made it although the answer to this try, or to an earlier one, got lost. Then
 * it is no failure.
 */
export async function orHappened(failure: unknown, happened: () => Promise<boolean>): Promise<undefined> {
  if (!(await soonAfter(failure, happened()).catch(() => false))) throw failure;
}

/** Where a failure came from, for lists that keep it beside their error text. */
export function errorOrigin(failure: unknown): { status: number; path: string } {
  const { status, path } = toApiError(failure);
  return { status, path: path ?? '' };
}
