import type { BoardCard } from '@/lib/records/board';

/** The states in the order of their columns. */
export const BOARD_STATES = ['waiting', 'working', 'done'] as const;

/** Returns the ids of all agents of a card. Agents that only need something from the person come last. */
export const cardAgentIds = ({ agent_ids, needs }: BoardCard): string[] => [
  ...new Set([...agent_ids, ...needs.flatMap(({ agent_id }) => agent_id ?? [])]),
];

/** Splits a card's detail text into its points, without their bullets. */
export const detailLines = ({ detail }: BoardCard): string[] =>
  (detail ?? '')
    .split(/\r?\n/)
    .map((line) => line.trim().replace(/^[-•*]\s*/, ''))
    .filter(Boolean);

/** Shortens a text to about `n` characters, at a word boundary if that keeps more than 60 % of them. */
export function shortenAtWord(text: string, n: number): string {
  if (text.length <= n) return text;
  const cut = text.slice(0, n);
  const blank = cut.lastIndexOf(' ');
  return `${(blank > 0.6 * n ? cut.slice(0, blank) : cut).replace(/[\s.,:;·–-]+$/, '')} …`;
}
