/*
 * Checks the rules behind the event cards as plain functions, without rendering anything. Tables
 * of metadata are run through the approval, interruption and memory helpers, and the results are
 * compared with German texts or with text keys. Times are derived from one fixed instant, so the
 * countdowns don't depend on the real clock.
 */
import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { interruptHintKey, interruptReason, retryMinutes } from './agent-event-rules';
import { contextNoteText, isOverflowResolved } from './context-notes';
import { approvalCardState, approvalPlace, approvalStatus, approvalTitle } from './os-approval';

/**
 * Passed to approvalCardState as the current time, and the base for the timestamps from inSeconds.
 */
const NOW = Date.parse('2026-03-02T10:00:00Z');
/**
 * Negative values give a time before NOW, which is how the expired case is built.
 */
const inSeconds = (seconds: number) => new Date(NOW + seconds * 1000).toISOString();

// 75.2 seconds round up to 76, shown as 1:16. A deadline one second ago makes a pending request
// expired, and the unreadable "soon" leaves it pending without a countdown. "linux" isn't a device
// with a name here, so the status stays a bare "Erlaubt".
test.each([
  [{ state: 'pending', expires_at: inSeconds(75.2) }, 'pending', 'Ohne Antwort abgelehnt in 1:16'],
  [{ state: 'pending', expires_at: inSeconds(-1) }, 'expired', 'Abgelaufen. Nicht ausgeführt'],
  [{ state: 'pending', expires_at: 'soon' }, 'pending', ''],
  [{ state: 'approved', decided_on: 'iphone' }, 'approved', 'Erlaubt auf dem iPhone'],
  [{ state: 'approved', decided_on: 'linux' }, 'approved', 'Erlaubt'],
  [{ state: 'denied', decided_by: 'message' }, 'denied', 'Abgelehnt, weil du stattdessen geschrieben hast'],
])('an approval with %j is %s: %s', (meta, state, status) => {
  const view = approvalCardState(meta, NOW, true);
  expect([view.state, approvalStatus(view, meta, translate)]).toEqual([state, status]);
  expect(view.actionable).toBe(state === 'pending');
  expect(approvalCardState(meta, NOW, false).actionable).toBe(false);
});

// These cases fix the order in which a label is chosen. The app's own text serves os_run_command,
// a blank German label gives way to the English one, and an MCP tool without a label is named by
// its id and server. Direction and zero-width characters must appear as visible codes, in the
// title as well as in the place.
test.each([
  [{ tool: 'os_run_command' }, 'Ada möchte auf deinem Mac einen Shell-Befehl ausführen.', ''],
  [
    { tool: 'device_calendar_create', device_name: 'Pixel' },
    'Ada möchte deinen Mac benutzen (Pixel).',
    'Auf „Pixel“',
  ],
  [{ tool: 'os_click', source: 'mcp', label: { en: 'press it', de: ' ' } }, 'Ada möchte press it.', ''],
  [{ tool: 'pay', source: 'mcp' }, 'Ada möchte „pay“ von MCP ausführen.', ''],
  [
    { tool: 'pay', source: 'mcp', label: 'a\u202Eb', server: { name: 'Bank\u200B' } },
    'Ada möchte a\\u{202E}b.',
    'MCP-Server „Bank\\u{200B}“',
  ],
  [
    {
      tool: 'pay',
      source: 'mcp',
      label: 'zahlen',
      server: { name: 'Bank', location: 'local' },
      device_name: 'iMac',
    },
    'Ada möchte zahlen.',
    'MCP-Server „Bank“ auf „iMac“',
  ],
])('the approval for %j has the title “%s”', (meta, title, place) => {
  expect(approvalTitle(meta, 'Ada', currentLang(), translate)).toBe(title);
  expect(approvalPlace(meta, translate)).toBe(place);
});

// An unfamiliar reason such as "oom" is reported as a connection problem. The wait is rounded up
// to whole minutes, so 90 seconds give 2 and 20 give 1, and without a wait the result is 5.
test.each([
  [{ reason: 'oom', retry: true }, 'connection', 'interrupt.hint', 5],
  [{ reason: 'restart', source: 'schedule', retry: false }, 'restart', 'interrupt.hintSchedule', 5],
  [{ reason: 'throttled', retry: true, auto_retry_in: 90 }, 'throttled', 'interrupt.hintThrottled', 2],
  [{ reason: 'throttled', retry: true, auto_retry_in: 20 }, 'throttled', 'interrupt.hintThrottled', 1],
  [{ reason: 'throttled', retry: true }, 'throttled', 'interrupt.hint', 5],
  [{ reason: 'timeout', retry: true, retrying: true }, 'timeout', 'interrupt.retried', 5],
])('a run interrupted with %j has the reason “%s” and the hint “%s”', (meta, reason, hint, minutes) => {
  expect([interruptReason(meta), interruptHintKey(meta), retryMinutes(meta)]).toEqual([
    reason,
    hint,
    minutes,
  ]);
});

// Each case is merged over a default agent_id of "ada". A case with agent_ids replaces that agent,
// because the list takes precedence.
test.each([
  [{ kind: 'context_compacted', pre_tokens: 80_000, post_tokens: 12_000 }, 'Ada · 80.000 → 12.000 Tokens'],
  [{ kind: 'context_compacted', pre_tokens: 12_000, post_tokens: 80_000 }, 'Ada · vorher 12.000 Tokens'],
  [{ kind: 'context_compacted', post_tokens: 80_000 }, 'Ada'],
  [{ kind: 'context_reset' }, 'Ada startet ab hier ohne das Bisherige.'],
  [
    { kind: 'context_reset', agent_ids: ['gone'] },
    'Ein gelöschter Agent startet ab hier ohne das Bisherige.',
  ],
  [
    { kind: 'context_reset', agent_ids: ['ada', 'gone'] },
    'Ada und ein gelöschter Agent starten ab hier ohne das Bisherige.',
  ],
])('the note about a memory changed by %j says “%s”', (meta, detail) => {
  // Ids other than "ada" have no name, which stands for a deleted agent.
  const nameOf = (id: string) => (id === 'ada' ? 'Ada' : undefined);
  expect(contextNoteText({ meta: { agent_id: 'ada', ...meta } }, nameOf, 'de', translate)[1]).toBe(detail);
});

test('a history that grew too long is resolved by a later reset of all its agents', () => {
  // The cast allows a message with just the two fields that isOverflowResolved reads.
  const note = (kind: string, agent_ids: string[], minute: number) =>
    ({ created_at: inSeconds(minute * 60), meta: { kind, agent_ids } }) as unknown as Message;
  const overflow = note('context_overflow', ['ada', 'bo'], 1);
  // The overflow is in the list too, which shows that it doesn't settle itself.
  const settledBy = (...ids: string[]) =>
    isOverflowResolved(overflow, [overflow, note('context_reset', ids, 2)]);
  // An extra agent in the reset does no harm, but leaving out "bo" keeps the overflow open.
  expect([settledBy('ada', 'bo', 'cy'), settledBy('ada')]).toEqual([true, false]);
  // This reset names both agents, but at minute 0 it precedes the overflow at minute 1.
  expect(isOverflowResolved(overflow, [note('context_reset', ['ada', 'bo'], 0), overflow])).toBe(false);
});
