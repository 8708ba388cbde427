import type { Listeners } from 'bolm-ui/listeners';
import { ABORTED, toApiError } from './api-error';
import type { TimeoutControl } from './timeout';

/** How often a request is repeated. The last attempt ignores disconnects, so that a slow response can still arrive. */
const MOST_REPEATS = 3;

interface Question {
  answer: () => Promise<unknown>;
  /** The number of consecutive disconnects that each interrupted the request. */
  breaks: number;
}

/**
 * Repeats the requests that were open during a disconnect, because their responses may never arrive or be incomplete.
 * Several identical requests are repeated as one, so as not to overload a service that is in trouble.
 */
export class RequestRepeater {
  /** The newest open request of each kind. */
  private readonly open = new Map<string, Question>();

  constructor(private readonly reconnected: Listeners) {}

  /** Sends a request, and repeats it after a disconnect. Repeated requests of the same `kind` share one response. */
  ask<T>(kind: string, send: (signal: AbortSignal) => Promise<T>, hearing: TimeoutControl): Promise<T> {
    const question = { answer: () => answer, breaks: this.open.get(kind)?.breaks ?? 0 };
    const answer: Promise<T> = this.untilAnswered(kind, question, send, hearing);
    return answer;
  }

  private async untilAnswered<T>(
    kind: string,
    question: Question,
    send: (signal: AbortSignal) => Promise<T>,
    { signal, heard, answering }: TimeoutControl,
  ): Promise<T> {
    try {
      for (;;) {
        this.open.set(kind, question);
        if (question.breaks >= MOST_REPEATS) return await send(signal);
        const outdated = new AbortController();
        const forget = this.reconnected.subscribe(() => outdated.abort());
        try {
          return await send(AbortSignal.any([signal, outdated.signal]));
        } catch (failure) {
          if (!outdated.signal.aborted || signal.aborted) throw failure;
        } finally {
          forget();
        }
        question.breaks++;
        heard();
        const newer = this.open.get(kind);
        if (!newer || newer === question) continue;
        // Extends the timeout to wait for the newer request, which has a timeout of its own.
        answering();
        try {
          return (await newer.answer()) as T;
        } catch (failure) {
          // If the newer request was aborted by its own caller, this one is sent again.
          if (toApiError(failure).status !== ABORTED || signal.aborted) throw failure;
        }
      }
    } finally {
      if (this.open.get(kind) === question) this.open.delete(kind);
    }
  }
}
