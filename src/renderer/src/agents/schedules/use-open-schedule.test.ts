// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { ScheduleTrigger } from './triggers';
import { useOpenSchedule } from './use-open-schedule';

// The hook must keep following a schedule by more than its id, or a save would lose the page's
// schedule.
test('the open schedule is still found after all schedules have got new ids', () => {
  // Prompts depend on the position alone, so two lists of equal length differ in nothing but their
  // ids.
  const list = (...ids: string[]) =>
    ids.map(
      (id, index): ScheduleTrigger => ({
        id,
        type: 'schedule',
        config: { cron: '0 8 * * *', prompt: `job ${index}` },
        is_active: true,
      }),
    );
  const { result, rerender } = renderHook(({ triggers }) => useOpenSchedule(triggers, '2'), {
    initialProps: { triggers: list('1', '2') },
  });
  // Neither old id is left, so the second schedule has to be recognised by other means and come
  // back as '4'.
  rerender({ triggers: list('3', '4') });
  expect(result.current[0]?.id).toBe('4');
});
