// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import type { RunTrace } from 'bolm-ui/runs/trace';
import { afterEach, expect, test } from 'vitest';
import { ThinkingLines } from './thinking-lines';

afterEach(cleanup);

/**
 * Starts at 1 and not 0, because a line shows no elapsed time for a start of 0.
 */
const run: RunTrace = {
  runId: 'r',
  agentId: 'a',
  channelId: 'c',
  threadRootId: null,
  startedAt: 1,
  ok: true,
  stopped: false,
  phase: 'thinking',
  items: [],
  info: null,
  trigger: null,
};

test('screen readers announce a new activity, but not the passing of time', () => {
  const announcedText = (now: number, sentence: string, phase: RunTrace['phase']) => {
    const items = [{ run: { ...run, phase }, sentence, tasks: 0 }];
    const { container, unmount } = render(<ThinkingLines items={items} now={now} onOpen={() => {}} />);
    const line = container.querySelector('[role=status]')!;
    // textContent knows nothing of ARIA, so the parts that a screen reader wouldn't announce are
    // removed by hand.
    for (const quiet of line.querySelectorAll('[aria-hidden=true], [aria-live=off]')) quiet.remove();
    const text = line.textContent;
    unmount();
    return text;
  };
  // Between the two times both the verb and the seconds change, so the texts are equal only if
  // both are kept quiet.
  expect(announcedText(9000, '', 'thinking')).toBe(announcedText(1000, '', 'thinking'));
  // This phase isn't a thinking one, so the sentence stays in the announced text.
  expect(announcedText(9000, 'liest Dateien', 'working' as RunTrace['phase'])).toContain('Liest Dateien');
});
