// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { PendingSend } from '@/store/types';
import { useOnSend } from './use-pending';

test('the list scrolls to its end for each written message, but not when one has been delivered', () => {
  const entry = (tempId: string, failed = false) => ({ tempId, failed }) as PendingSend;
  const spoken = { ...entry('spoken'), meta: { via: 'voice' } };
  let times = 0;
  // Each step pairs a pending list with the total calls expected after it. In the fifth, the
  // failed message leaves the tracked set, so its return in the sixth counts as a retry: 2 becomes
  // 3.
  const steps: [PendingSend[], number][] = [
    [[entry('left behind')], 0],
    [[entry('left behind'), entry('a')], 1],
    [[entry('left behind'), entry('a'), entry('b')], 2],
    [[entry('left behind'), entry('a')], 2],
    [[entry('left behind', true), entry('a')], 2],
    [[entry('left behind'), entry('a')], 3],
    [[entry('left behind'), entry('a'), spoken], 3],
  ];
  // The first render only records what is already pending, so a message left from earlier causes
  // no call.
  const { rerender } = renderHook(({ pending }) => useOnSend(pending, () => times++), {
    initialProps: { pending: steps[0]![0] },
  });
  const seen = steps.map(([pending]) => {
    rerender({ pending });
    return times;
  });
  expect(seen).toEqual(steps.map(([, expected]) => expected));
});
