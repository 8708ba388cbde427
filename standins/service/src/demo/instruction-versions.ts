/*
 * Supplies the demo's history of agent instructions. The texts are kept in lists from oldest to
 * newest, and `demoVersions` refers to them by index, so a version and its predecessor use the
 * same wording. It is a function, so the times are calculated anew for each call.
 */
import type { InstructionVersion } from '@/lib/api/agents';

/**
 * Also accepts fractions: 0.2 days are 4.8 hours.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

/**
 * Each text follows from the one before it, so a version with the text at index 2 has the one at
 * index 1 as `previous`. The last text is just a proposal so far.
 */
const IDA = [
  'Pflege Shop und Texte. Schreib freundlich und ausführlich.',
  'Pflege Shop und Texte. Schreib freundlich, in ganzen Sätzen und ohne Ausrufezeichen.',
  'Pflege Shop und Texte. Schreib freundlich und knapp. Höchstens ein Adjektiv je Satz.',
  'Pflege Shop und Texte. Schreib freundlich und knapp. Höchstens ein Adjektiv je Satz. Preise nennst du immer mit Versand.',
];
/**
 * The first text appears only as `previous`, because it has no version of its own.
 */
const SKIP = [
  'Plan training around wind and tide.',
  'Plan training around wind and tide. Nobody rows above force 5.',
];

/** Returns the versions of agents' instructions, newest first. */
export const demoVersions = (): Record<string, InstructionVersion[]> => ({
  a_ida: [
    {
      id: 'iv_ida_5',
      status: 'proposed',
      instructions: IDA[3]!,
      reason: 'Eine Kundin hat nach den Versandkosten gefragt',
      author_type: 'agent',
      created_at: daysAgo(0.2),
    },
    {
      id: 'iv_ida_4',
      status: 'applied',
      instructions: IDA[2]!,
      previous: IDA[1],
      reason: 'Kürzere Texte, weniger Adjektive',
      author_type: 'agent',
      created_at: daysAgo(1),
    },
    {
      id: 'iv_ida_3',
      status: 'applied',
      instructions: IDA[1]!,
      previous: IDA[0],
      author_type: 'user',
      created_at: daysAgo(12),
    },
  ],
  a_skip: [
    {
      id: 'iv_skip_2',
      status: 'applied',
      instructions: SKIP[1]!,
      previous: SKIP[0],
      reason: 'Two boats came back swamped last week',
      author_type: 'agent',
      created_at: daysAgo(3),
    },
  ],
});
