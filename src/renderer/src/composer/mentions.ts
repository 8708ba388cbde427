import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import type { Human } from '@/lib/records/people';

/** A name being typed after an `@`. */
export interface OpenMention {
  /** The index of the `@`. */
  start: number;
  /** The part of the name before the caret, in lower case. */
  query: string;
}

// The service's handles consist of letters of any script, digits and hyphens.
const HANDLE = String.raw`[\p{L}0-9-]`;
const BEFORE = String.raw`(?<![\p{L}0-9_-])`;
const MENTION = new RegExp(`${BEFORE}@(${HANDLE}+)`, 'gu');
const ENDS_WITH_MENTION = new RegExp(`${BEFORE}@(${HANDLE}+) ?$`, 'u');
const QUERY = new RegExp(`^${HANDLE}*$`, 'u');
const NAME = new RegExp(`^@(${HANDLE}+)`, 'u');
const LONGEST_MENTION = 200;

export function mentionQueryAt(text: string, caret: number): OpenMention | null {
  const start = caret > 0 ? text.lastIndexOf('@', caret - 1) : -1;
  if (start < 0 || caret - start > LONGEST_MENTION) return null;
  if (start > 0 && !/[\s(]/.test(text[start - 1]!)) return null;
  const query = text.slice(start + 1, caret);
  return QUERY.test(query) ? { start, query: query.toLowerCase() } : null;
}

/**
 * Returns whether the caret is in a complete name, which leaves nothing to choose. A name whose end has just been typed
 * doesn't count, since the person may mean a longer one.
 */
export function isComplete(
  text: string,
  { start, query }: OpenMention,
  isTyped: boolean,
  isKnown: (handle: string) => boolean,
): boolean {
  const name = NAME.exec(text.slice(start, start + LONGEST_MENTION))?.[1]?.toLowerCase();
  return name !== undefined && isKnown(name) && !(isTyped && name === query);
}

/** Returns every mentioned handle once, in lower case, in order. */
export const mentionedSlugs = (text: string): string[] => [
  ...new Set(Array.from(text.matchAll(MENTION), (match) => match[1]!.toLowerCase())),
];

export const hasMention = (text: string): boolean => text.includes('@') && text.search(MENTION) >= 0;

export function removeMention(text: string, slug: string): string {
  const escaped = slug.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return text.replace(new RegExp(`${BEFORE}@${escaped}(?!${HANDLE}) ?`, 'giu'), '');
}

/** Returns the start of a known mention that ends right before the caret, with at most one space after it. */
export function mentionBefore(
  text: string,
  caret: number,
  isKnown: (handle: string) => boolean,
): number | null {
  const from = Math.max(0, caret - LONGEST_MENTION);
  const match = ENDS_WITH_MENTION.exec(text.slice(from, caret));
  return match && isKnown(match[1]!.toLowerCase()) ? from + match.index : null;
}

export type TextPart = string | { handle: string; text: string };

/** Splits a text at its mentions. The joined parts are the whole text. */
export function splitMentions(text: string): TextPart[] {
  const parts: TextPart[] = [];
  let end = 0;
  for (const match of text.matchAll(MENTION)) {
    if (match.index > end) parts.push(text.slice(end, match.index));
    parts.push({ handle: match[1]!.toLowerCase(), text: match[0] });
    end = match.index + match[0].length;
  }
  if (end < text.length) parts.push(text.slice(end));
  return parts;
}

export type MentionCandidate =
  | { kind: 'agent'; id: string; handle: string; agent: Agent }
  | { kind: 'human'; id: string; handle: string; human: Human };

const CANDIDATES_MAX = 7;

export const candidateName = (candidate: MentionCandidate): string =>
  candidate.kind === 'agent' ? candidate.agent.name : candidate.human.name;

export function mentionCandidates(
  query: string,
  agents: readonly Agent[],
  humans: readonly Human[],
  members: Channel['members'],
  locale: string,
): MentionCandidate[] {
  const taken = new Set(agents.map((agent) => agent.slug.toLowerCase()));
  const all: MentionCandidate[] = [
    ...agents.map((agent) => ({ kind: 'agent', id: agent.id, handle: agent.slug, agent }) as const),
    ...humans.flatMap((human) =>
      human.handle && !taken.has(human.handle.toLowerCase())
        ? [{ kind: 'human', id: human.user_id, handle: human.handle, human } as const]
        : [],
    ),
  ];
  const here = new Set(members.map((member) => member.id));
  const order = new Intl.Collator(locale).compare;
  return all
    .map((candidate) => {
      const handle = candidate.handle.toLowerCase();
      const name = candidateName(candidate);
      const fits = handle.includes(query) || name.toLowerCase().includes(query);
      return { candidate, fits, name, far: !here.has(candidate.id), later: !handle.startsWith(query) };
    })
    .filter(({ fits }) => fits)
    .sort(
      (a, b) =>
        Number(a.far) - Number(b.far) ||
        Number(a.later) - Number(b.later) ||
        order(a.name, b.name) ||
        // The query "ida" means the handle "ida", not another Ida with the handle "ida-2".
        a.candidate.handle.length - b.candidate.handle.length,
    )
    .slice(0, CANDIDATES_MAX)
    .map(({ candidate }) => candidate);
}
