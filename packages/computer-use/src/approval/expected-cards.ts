/** What the service repeats of a question on its card. */
const WORDS = ['agent_id', 'tool', 'summary', 'device_name'] as const;
/** The service's answer may still be on its way when the card's own time is over. */
const LATE_MS = 30_000;

type Question = Partial<Record<(typeof WORDS)[number] | 'request_id', unknown>>;

/** The service's record of one decision, as far as it matters here. */
export interface OsApproval extends Question {
  id: string;
  state: string;
  decided_on?: string | null;
}

interface Expected {
  question: Question;
  found(card: OsApproval): void;
}

/** Until the service has named a question's card, only what it says tells which one it is. */
const expected = new Set<Expected>();
const known = new Set<string>();

interface Expectation {
  /** Done when the service speaks of the card without having answered. */
  seen: Promise<OsApproval>;
  /** It has answered. */
  isKnown(id: string): void;
  /** The card may still be found. */
  isOpen(): boolean;
}

export function expectCard(question: Question, lifeMs: number): Expectation {
  const entry: Expected = { question, found() {} };
  const seen = new Promise<OsApproval>((found) => {
    entry.found = found;
  });
  expected.add(entry);
  const timer = setTimeout(() => expected.delete(entry), lifeMs + LATE_MS);
  const isKnown = (id: string) => {
    known.add(id);
    expected.delete(entry);
    clearTimeout(timer);
  };
  return { seen, isKnown, isOpen: () => expected.has(entry) };
}

export function recogniseCard(card: OsApproval): void {
  if (known.has(card.id)) return;
  const alike = [...expected].filter(
    ({ question }) =>
      WORDS.every((word) => card[word] === question[word]) &&
      (card.request_id === undefined || card.request_id === question.request_id),
  );
  // Two that say the same can't be told apart.
  if (alike.length > 1) return;
  // Also one that nobody expects: it was there before any question that may follow.
  known.add(card.id);
  const [mine] = alike;
  if (!mine) return;
  expected.delete(mine);
  mine.found(card);
}
