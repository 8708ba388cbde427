/*
 * Checks the German and English number formats and the texts for each state of an agent's memory:
 * share known, only tokens known, forgotten, never run.
 */
import { expect, test } from 'vitest';
import type { ContextUsage } from '@/lib/records/conversations';
import { contextPercentLabel, contextUsageLine, formatTokenWindow } from './usage';
import './texts';

// 1,250,000 is 12.5 hundred thousands, which rounds to 13 and gives 1.3 million.
test.each([
  [200_000, '200.000', '200,000'],
  [1_000_000, '1 Mio.', '1M'],
  [1_250_000, '1,3 Mio.', '1.3M'],
])('formats a window of %i tokens', (count, german, english) => {
  expect([formatTokenWindow(count, 'de'), formatTokenWindow(count, 'en')]).toEqual([german, english]);
});

// 150 of 200,000 is 0.075 %, shown as `<1`. In the second case the given 72.4 wins over the 10 %
// that the tokens would yield.
test.each<[Partial<ContextUsage>, string | null, string]>([
  [{ context_tokens: 150, context_window: 200_000 }, '<1 %', 'Kontext <1 % von 200.000'],
  [{ context_tokens: 1, context_window: 10, percent: 72.4 }, '72 %', 'Kontext 72 % von 10'],
  [{ context_tokens: 1500 }, '1.500 Tokens', 'Kontext 1.500 Tokens'],
  [{ reset_at: '2026-01-01' }, null, 'Verlauf vergessen'],
  [{}, null, 'Noch kein Lauf hier'],
])('%j is shown as %s', (fields, label, line) => {
  const usage = { agent_id: 'a', context_tokens: null, ...fields };
  expect([contextPercentLabel(usage, 'de'), contextUsageLine(usage, 'de')]).toEqual([label, line]);
});
