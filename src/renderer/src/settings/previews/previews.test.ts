/*
 * Checks the pure helpers without rendering: reading preview links, ordering previews and wording
 * durations.
 */
import { expect, test } from 'vitest';
import type { Preview } from '@/lib/records/previews';
import { groupPreviews, minutesText } from './preview-groups';
import { parsePreviewLink } from './preview-link';

// `%5C` and `%09` stand for a backslash and a tab, so these cases pass only if the path is checked
// after decoding. A bad path falls back to "/", but a bad `pv`, such as one of 7 characters,
// rejects the whole link.
test.each([
  ['zavi-bolm://preview/open?pv=ABCD1234&to=/a?b', { pv: 'abcd1234', to: '/a?b' }],
  [' ZAVI-BOLM://preview/open/?pv=abcd1234 ', { pv: 'abcd1234', to: '/' }],
  ['zavi-bolm://preview/open?pv=abcd1234&to=//evil.example', { pv: 'abcd1234', to: '/' }],
  ['zavi-bolm://preview/open?pv=abcd1234&to=/%5Cevil.example', { pv: 'abcd1234', to: '/' }],
  ['zavi-bolm://preview/open?pv=abcd1234&to=/%09/evil.example', { pv: 'abcd1234', to: '/' }],
  ['zavi-bolm://preview/open?pv=abcd123', null],
  ['zavi-bolm://preview/open?pv=abcd-1234', null],
  ['zavi-bolm://preview/opened?pv=abcd1234', null],
])('parses the link %s as %j', (link, target) => {
  expect(parsePreviewLink(link)).toEqual(target);
});

test('lists running previews first, then the most recently used', () => {
  const preview = (id: string, status: Preview['status'], last_accessed_at?: string): Preview => ({
    id,
    status,
    last_accessed_at,
    agent_id: 'a',
    agent_name: 'Ida',
    kind: 'static',
    title: id,
    url: '',
  });
  // `ended` has the latest date yet comes last, because status outweighs use. `never` has no date
  // and follows the other running ones.
  const previews = [
    preview('never', 'live'),
    preview('ended', 'stopped', '2026-03-03'),
    preview('old', 'live', '2026-03-01'),
    preview('new', 'live', '2026-03-02'),
  ];
  // With no known agents, the group's name comes from the preview's own `agent_name`.
  const groups = groupPreviews(previews, new Map());
  expect(groups.map(({ name, previews: own }) => [name, own.map(({ id }) => id)])).toEqual([
    ['Ida', ['new', 'old', 'never', 'ended']],
  ]);
});

// 0 and 90 cover the two ways to stay in minutes: below an hour, and not a whole number of hours.
test.each([
  [60, '1 Stunde'],
  [120, '2 Stunden'],
  [90, '90 Minuten'],
  [0, '0 Minuten'],
])('writes %i minutes as %s', (minutes, text) => {
  expect(minutesText(minutes)).toBe(text);
});
