/** The fields of a question that the service repeats on its card. */
const REPEATED_FIELDS = ['agent_id', 'tool', 'summary', 'device_name'] as const;
/** How long the service's response can still arrive after its card has expired. */
const LATE_MS = 30_000;

/** `user_id` is the person who may decide. */
type Question = Partial<Record<(typeof REPEATED_FIELDS)[number] | 'request_id' | 'user_id', unknown>>;

/** The service's record of an approval, with the fields that are used here. */
export interface OsApproval extends Question {
  id: string;
  state: string;
  decided_on?: string | null;
}

interface Expected {
  question: Question;
  found(card: OsApproval): void;
}

/** Questions whose card id the service hasn't sent yet. Until then, a card is recognised by its content. */
const expected = new Set<Expected>();
const known = new Set<string>();

interface Expectation {
  /** Resolves if the card is found in an event or message before the service's response has named it. */
  seen: Promise<OsApproval>;
  /** To be called when the service's response has named the card. */
  isKnown(id: string): void;
  /** Whether the card hasn't been found yet, but can still arrive. */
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
      REPEATED_FIELDS.every((field) => card[field] === question[field]) &&
      // A colleague may have an agent ask the same about their own computer.
      (!card.user_id || card.user_id === question.user_id) &&
      (card.request_id === undefined || card.request_id === question.request_id),
  );
  // Questions with the same content can't be told apart.
  if (alike.length > 1) return;
  // A card that matches no question isn't compared again, because every later question gets a newer card.
  known.add(card.id);
  const [mine] = alike;
  if (!mine) return;
  expected.delete(mine);
  mine.found(card);
}
