import type { BoardCard } from '@/lib/records/board';

/** In the order of the columns. */
export const BOARD_STATES = ['waiting', 'working', 'done'] as const;

/** Everyone on the matter, those who only wait for an answer last. */
export const cardAgentIds = ({ agent_ids, needs }: BoardCard): string[] => [
  ...new Set([...agent_ids, ...needs.flatMap(({ agent_id }) => agent_id ?? [])]),
];

/** The points of a status, one per line, without their bullets. */
export const detailLines = ({ detail }: BoardCard): string[] =>
  (detail ?? '')
    .split(/\r?\n/)
    .map((line) => line.trim().replace(/^[-•*]\s*/, ''))
    .filter(Boolean);

/** At most about `n` characters, cut between words unless that would cost too much. */
export function shortenAtWord(text: string, n: number): string {
  if (text.length <= n) return text;
  const cut = text.slice(0, n);
  const blank = cut.lastIndexOf(' ');
  return `${(blank > 0.6 * n ? cut.slice(0, blank) : cut).replace(/[\s.,:;·–-]+$/, '')} …`;
}
