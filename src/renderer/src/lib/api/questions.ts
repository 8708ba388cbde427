import type { Listeners } from 'bolm-ui/listeners';
import { ABORTED, toApiError } from './api-error';
import type { Hearing } from './patience';

/** A line that breaks again and again would otherwise let no slow answer through, and nothing ever fail. */
const MOST_REPEATS = 3;

interface Question {
  answer: () => Promise<unknown>;
  /** In a row, each of which has cost an answer. */
  breaks: number;
}

/**
 * After a break of the line, nobody may be answering any more what was asked before, or only half of it came. It is
 * asked again, once for all who wait for the same: a service in trouble has enough to do.
 */
export class Questions {
  /** The newest of each kind. */
  private readonly open = new Map<string, Question>();

  constructor(private readonly lineBack: Listeners) {}

  /** `kind`: what has the same is answered alike. */
  ask<T>(kind: string, send: (signal: AbortSignal) => Promise<T>, hearing: Hearing): Promise<T> {
    const question = { answer: () => answer, breaks: this.open.get(kind)?.breaks ?? 0 };
    const answer: Promise<T> = this.untilAnswered(kind, question, send, hearing);
    return answer;
  }

  private async untilAnswered<T>(
    kind: string,
    question: Question,
    send: (signal: AbortSignal) => Promise<T>,
    { signal, heard, answering }: Hearing,
  ): Promise<T> {
    try {
      for (;;) {
        this.open.set(kind, question);
        if (question.breaks >= MOST_REPEATS) return await send(signal);
        const outdated = new AbortController();
        const forget = this.lineBack.subscribe(() => outdated.abort());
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
        // It has its own patience.
        answering();
        try {
          return (await newer.answer()) as T;
        } catch (failure) {
          // Who asked it may no longer want to know.
          if (toApiError(failure).status !== ABORTED || signal.aborted) throw failure;
        }
      }
    } finally {
      if (this.open.get(kind) === question) this.open.delete(kind);
    }
  }
}
