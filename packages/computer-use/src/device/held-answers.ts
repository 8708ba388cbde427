import type { answerRequest } from './answer-request';

type Answer = Awaited<ReturnType<typeof answerRequest>>;

interface Held {
  userId: string;
  answer: Answer;
  at: number;
}

/** No agent waits longer than this for a result. */
const KEPT_MS = 600_000;

let held: Held[] = [];

/** Keeps a result until its person signs in again: their agent waits for it, and nobody else may see it. */
export function holdAnswer(userId: string, answer: Answer): void {
  if (userId) held.push({ userId, answer, at: Date.now() });
}

/** Removes and returns the results that are still due to this person's agents. */
export function takeHeldAnswers(userId: string): Answer[] {
  const kept = held.filter(({ at }) => Date.now() - at < KEPT_MS);
  held = kept.filter((each) => each.userId !== userId);
  return kept.flatMap((each) => (each.userId === userId ? each.answer : []));
}
