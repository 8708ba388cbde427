import type { answerRequest } from './answer-request';

type Answer = Awaited<ReturnType<typeof answerRequest>>;

interface Held {
  userId: string;
  answer: Answer;
  at: number;
}

/** No agent waits for longer. */
const KEPT_MS = 600_000;

let held: Held[] = [];

/** Keeps an answer for someone who has signed out: nobody else may learn of it, but their agent still waits. */
export function holdAnswer(userId: string, answer: Answer): void {
  if (userId) held.push({ userId, answer, at: Date.now() });
}

/** What this person's agents have not been told yet. */
export function takeHeldAnswers(userId: string): Answer[] {
  const kept = held.filter(({ at }) => Date.now() - at < KEPT_MS);
  held = kept.filter((each) => each.userId !== userId);
  return kept.flatMap((each) => (each.userId === userId ? each.answer : []));
}
