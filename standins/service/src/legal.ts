/*
 * Holds one question about legal documents for everyone, and two sets of user ids for those who
 * agreed and those who deferred. `publish` replaces the question and empties both sets, so earlier
 * answers never count for new versions. `accept` and `defer` add the user to a set and return what
 * `status` then derives from this state.
 */
import { ServiceError } from './http/errors';
import type { Lang } from './world/types';

/** The version of the terms that everyone in the demo has accepted. */
export const TERMS_VERSION = 3;

interface Document {
  document_type: 'terms' | 'privacy' | 'dpa';
  version: number;
  changelog?: Record<Lang, string>;
}

interface Question {
  documents: Document[];
  requires_consent: boolean;
  blocks_work: boolean;
  can_defer: boolean;
}

/** Manages the legal documents, and who has accepted or deferred new versions. */
export class Legal {
  private question: Question | null = null;
  private readonly agreed = new Set<string>();
  private readonly deferred = new Set<string>();

  /** Publishes new versions and asks everyone about them. */
  publish(documents: Document[], how: Partial<Omit<Question, 'documents'>> = {}) {
    this.question = { documents, requires_consent: true, blocks_work: true, can_defer: true, ...how };
    this.agreed.clear();
    this.deferred.clear();
  }

  status(userId: string) {
    const asked = this.agreed.has(userId) ? null : this.question;
    const isDeferred = this.deferred.has(userId);
    const acceptance = (type: Document['document_type']) => {
      // If terms 4 are published, someone who has not agreed gets accepted 3 and current 4; after
      // `accept` both are 4. A document type that is not in the question stays at 3.
      const newest = this.question?.documents.find((one) => one.document_type === type)?.version;
      const current = newest ?? TERMS_VERSION;
      return {
        accepted_version: asked ? TERMS_VERSION : current,
        accepted_at: '2026-01-12T09:00:00.000Z',
        current_version: current,
      };
    };
    // Agreement comes before deferral: without an open question the action is `none`, even for
    // someone who deferred earlier.
    return {
      action: !asked ? 'none' : isDeferred ? 'deferred' : asked.blocks_work ? 'must' : 'ask',
      documents: asked?.documents ?? [],
      requires_consent: asked?.requires_consent ?? false,
      blocks_work: asked?.blocks_work ?? false,
      can_defer: (asked?.can_defer ?? false) && !isDeferred,
      deferred_until: isDeferred ? new Date(Date.now() + 7 * 24 * 3_600_000).toISOString() : null,
      pending: asked !== null,
      accepted: { terms: acceptance('terms'), privacy: acceptance('privacy') },
    };
  }

  accept(userId: string) {
    this.agreed.add(userId);
    return this.status(userId);
  }

  defer(userId: string) {
    // The id stays in the set until the next `publish`, which allows one deferral for each
    // publication.
    if (this.deferred.has(userId)) throw new ServiceError(409, 'defer_used', 'This can wait only once.');
    this.deferred.add(userId);
    return this.status(userId);
  }
}
