/*
 * Turns an agent's raw usage numbers into the texts and the fill that the context section and the
 * reset dialog show. The label, the line and the tooltip build on each other's helpers, so they
 * agree on rounding. A token count of null means that nothing is known, which is different from 0.
 * The `language` argument governs the number format; the sentences come from `translate`.
 */
import type { ContextUsage } from '@/lib/records/conversations';
import type { Channel } from '@/lib/records/messages';
import { type Lang, translate } from '@/lib/texts/translate';
import { formatRelative } from '@/ui/dates';

const MILLION = 1_000_000;

const numberIn = (language: Lang, value: number, maximumFractionDigits = 0) =>
  value.toLocaleString(language === 'de' ? 'de-DE' : 'en-US', { maximumFractionDigits });

export const formatTokens = (count: number, language: Lang): string => numberIn(language, Math.round(count));

/**
 * Rounds to tenths of a million: 1,250,000 becomes 13 / 10 = 1.3, and 1,000,000 becomes 1 without
 * a decimal. Smaller counts stay exact, so 999,999 isn't shortened.
 */
export function formatTokenWindow(count: number, language: Lang): string {
  if (count < MILLION) return formatTokens(count, language);
  const millions = numberIn(language, Math.round(count / 100_000) / 10, 1);
  return millions + (language === 'de' ? ' Mio.' : 'M');
}

/** Returns a value from 0 to 1, or null if the size of the context or of its window is unknown. */
export const contextFill = ({ context_tokens: tokens, context_window: size }: ContextUsage): number | null =>
  tokens === null || !size ? null : Math.min(1, Math.max(0, tokens / size));

/**
 * A given percentage takes priority over the computed one. Shares between 0 and 1 become `<1`, so
 * a small but real use doesn't look like none; exactly 0 stays `0`. The `|| 1` avoids a division
 * by zero, though both callers check the window first.
 */
function percentText(usage: ContextUsage): string {
  const percent = usage.percent ?? (100 * (usage.context_tokens ?? 0)) / (usage.context_window || 1);
  return percent > 0 && percent < 1 ? '<1' : String(Math.round(percent));
}

export function contextPercentLabel(usage: ContextUsage, language: Lang): string | null {
  const { context_tokens: tokens, context_window: size } = usage;
  if (tokens === null) return null;
  return size
    ? translate('context.pct', { percent: percentText(usage) })
    : translate('context.tokensShort', { tokens: formatTokens(tokens, language) });
}

export function contextUsageLine(usage: ContextUsage, language: Lang): string {
  const { context_tokens: tokens, context_window: size } = usage;
  // A reset explains the missing count better than the claim that no run took place, so it is
  // checked first.
  if (tokens === null) return translate(usage.reset_at ? 'context.freshReset' : 'context.noRun');
  if (!size) return translate('context.tokensOnly', { tokens: formatTokens(tokens, language) });
  const words = { percent: percentText(usage), window: formatTokenWindow(size, language) };
  return translate('context.percentOf', words);
}

export function contextTip(usage: ContextUsage, language: Lang): string {
  const { compress_at: from, last_run_at: last } = usage;
  const parts = [
    contextUsageLine(usage, language),
    from && translate('context.compressAt', { tokens: formatTokens(from, language) }),
    last && translate('context.lastRun', { when: formatRelative(last) }),
  ];
  // Missing values, and a threshold of 0, are falsy and vanish here together with their separator.
  return parts.filter(Boolean).join(' · ');
}

export function joinAgentNames(names: readonly string[], and: string): string {
  if (names.length < 2) return names[0] ?? '';
  // `A`, `B`, `C` become `A, B and C`. The early return covers one name and the empty list, which
  // gives an empty string.
  return `${names.slice(0, -1).join(', ')} ${and} ${names.at(-1)}`;
}

export function contextPlaceText(channel: Channel, threadRootId: string | null): string {
  // The thread comes first, because a thread is named the same way whatever kind of channel it
  // belongs to.
  if (threadRootId) return translate('context.placeThread');
  return channel.kind === 'channel'
    ? translate('context.placeChannel', { name: channel.name })
    : translate('context.placeDm');
}
