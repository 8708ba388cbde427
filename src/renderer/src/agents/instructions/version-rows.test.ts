/*
 * Checks with one list, newest first, how a version's state depends on its own status and on the
 * versions above it.
 */
import { expect, test } from 'vitest';
import type { InstructionVersion } from '@/lib/api/agents';
import { instructionVersionRows } from './version-rows';

const version = (id: string, more: Partial<InstructionVersion> = {}): InstructionVersion => ({
  id,
  status: 'applied',
  instructions: id,
  author_type: 'agent',
  ...more,
});

test('every version has its state and the actions that are still possible', () => {
  // Version 5 is the first applied one and thus current. Its reason names 4, which becomes
  // reverted although its status is `applied`. Version 1 can't be reverted because a user wrote
  // it.
  const rows = instructionVersionRows([
    version('6', { status: 'proposed', reason: ' shorter ' }),
    version('5', { author_type: 'user', reason: ' revert: 4 ' }),
    version('4'),
    version('3', { status: 'rejected' }),
    version('2'),
    version('1', { author_type: 'user' }),
  ]);
  expect(rows.map(({ state, reason, actions }) => [state, reason, ...actions])).toEqual([
    ['proposed', 'shorter', 'reject', 'accept'],
    ['current', ''],
    ['reverted', ''],
    ['rejected', ''],
    ['applied', '', 'revert'],
    ['applied', ''],
  ]);
});
