/*
 * Tests `nextDrawn` as a plain function, with a fixed field and time and no rendering.
 */
import type { AgentCursor } from '@shared/ipc/kinds/cursors';
import { expect, test } from 'vitest';
import { type Drawn, nextDrawn } from './use-cursors';

const field = { width: 1000, height: 600 };
const at = (id: string, seq: number, x = 10): AgentCursor => ({
  id,
  seq,
  name: id,
  x,
  y: 10,
  action: 'move',
  guide: id === 'zavi',
  icon: null,
  avatarColor: '#112233',
});

test('an agent’s pointer moves only with a new step, or if it was missing before', () => {
  const draw = (drawn: readonly Drawn[], ...records: AgentCursor[]) => nextDrawn(drawn, records, field, 5);
  const first = draw([], at('nora', 1));
  // The same step returns the identical object, although the record's x went from 10 to 500.
  expect(draw(first, at('nora', 1, 500))[0]).toBe(first[0]);
  expect(draw(first, at('nora', 2, 500))[0]?.cursor).toMatchObject({ x: 500, side: 'right' });
  expect(draw(first, at('nora', 3, 990))[0]?.cursor.side).toBe('left');
  // `draw(first)` gets no records and so drops the pointer; step 1 then counts as new and is drawn
  // at 500.
  expect(draw(draw(first), at('nora', 1, 500))[0]?.cursor.x).toBe(500);
  const many = Array.from({ length: 13 }, (_, i) => at(`a${i}`, i));
  expect(draw([], ...many)).toHaveLength(12);
  // The id `zavi` sets `guide`, so the brand's color replaces the record's `avatarColor`.
  expect(draw([], at('zavi', 1))[0]?.cursor.color).toBe('#c8f25f');
});
