/*
 * Pins down small helpers, mostly with tables of input and expected output: text conversion,
 * names, agent and run states, the time zone and web links. The stop requests are the exception,
 * because they are kept in state that outlives a call. That test therefore subscribes, marks,
 * clears and unsubscribes in this order, and it passes in the time instead of waiting.
 */
import { expect, test, vi } from 'vitest';
import { isAgentWorking } from './agent-work';
import { isGeneralChannelName } from './channel-names';
import { markdownToPlainText } from './plain-text';
import { slugify } from './slug';
import {
  clearStopRequested,
  getStopRequests,
  markStopRequested,
  stopButtonState,
  stopRequestedAt,
  subscribeStopRequests,
} from './stop-requests';
import { timeZoneToUpdate } from './time-zone';
import { integrationPageUrl, legalDocUrl, legalPageUrl, localizeLegalUrl } from './web-links';

// A leading “-” or “+” is ambiguous: it stays as a sign before an amount with a currency or
// percent sign, as in “- 450,20 €”, but goes as a list marker before “3 Äpfel” or a bare “20”. In
// “- 5\n6 %” the percent sign belongs to the next line, so it doesn't count. A code block that is
// never closed reaches to the end of the text.
test.each([
  ['```js\nconst a = 1;\n```', '[Code]'],
  ['Vorher ```offen\n**weg**', 'Vorher [Code]'],
  ['![Bild](a.png) und [Text](https://a.b/c_(d))', 'Bild und Text'],
  ['# Titel\n\n> Zitat\n- [x] fertig\n2. zwei\n\n---\nEnde', 'Titel Zitat fertig 2. zwei Ende'],
  ['| a | b |\n|---|:--:|\n| 1 | 2 |', 'a b 1 2'],
  ['**fett**, *schräg*, __auch__, _so_, ~~weg~~ und `code`', 'fett, schräg, auch, so, weg und code'],
  ['snake_case_name, 2 * 3 * 4 und a**b**c', 'snake_case_name, 2 * 3 * 4 und a**b**c'],
  ['1. Januar\n1. April', '1. Januar 1. April'],
  ['- 450,20 € Miete\n+ 1.200 €\n- $20\n+ 3 % Zins', '- 450,20 € Miete + 1.200 € - $20 + 3 % Zins'],
  ['- 3 Äpfel für 2 €\n+ 20\n- [ ] 5 € zahlen\n* 5 €\n- 5\n6 %', '3 Äpfel für 2 € 20 5 € zahlen 5 € 5 6 %'],
  ['80*40*30 cm für *alle* Kolleg*innen', '80*40*30 cm für alle Kolleg*innen'],
])('the markdown %j becomes plain text', (markdown, text) => {
  expect(markdownToPlainText(markdown)).toBe(text);
});

// The fourth name would give 33 characters. The result has 32 and keeps the hyphen at its end. An
// umlaut written as one character becomes two letters, but “u” with a separate combining mark
// becomes a plain “u”.
test.each([
  ['Bäckerei Süß & Co', 'baeckerei-suess-co'],
  ['Café', 'cafe'],
  ['Привет', ''],
  [`${'a'.repeat(31)} b`, `${'a'.repeat(31)}-`],
  ['u\u0308ber', 'uber'],
])('the slug of %j is %j', (name, slug) => {
  expect(slugify(name)).toBe(slug);
});

test('a general channel is recognised by its name in either language', () => {
  // Case is ignored but spaces are not trimmed, so “ general” doesn't match.
  expect(['General', 'ALLGEMEIN', ' general', undefined].map(isGeneralChannelName)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test('an agent counts as working during a live run, by its state or by its activity text', () => {
  const status = (state: 'idle' | 'waiting', current_activity = '') => ({
    status: { state, current_activity },
  });
  // A live run alone is not enough: without an agent the result is false.
  expect([
    isAgentWorking(undefined, true),
    isAgentWorking(status('idle')),
    isAgentWorking(status('idle'), true),
    isAgentWorking(status('waiting')),
    isAgentWorking(status('idle', ' Arbeitet weiter an …')),
  ]).toEqual([false, false, true, true, true]);
});

test('the time zone needs an update only when the service knows another one or none', () => {
  expect(timeZoneToUpdate({ timezone: 'Europe/Berlin' }, 'Europe/Berlin')).toBeNull();
  expect(timeZoneToUpdate({ timezone: null }, 'Europe/Berlin')).toBe('Europe/Berlin');
  // Without any record there is nothing to update, unlike a record whose time zone is null.
  expect(timeZoneToUpdate(null, 'Europe/Berlin')).toBeNull();
});

test('a stop request expires after five minutes, and every change creates a new map', () => {
  const heard = vi.fn();
  const end = subscribeStopRequests(heard);
  const before = getStopRequests();
  markStopRequested('a', 1_000);
  const marked = getStopRequests();
  // The request was made at 1,000 ms. At 300,999 it is 299,999 ms old and still counts; at 301,000
  // it is exactly five minutes old and has expired.
  expect([stopRequestedAt(marked, 'a', 300_999), stopRequestedAt(marked, 'a', 301_000)]).toEqual([
    1_000,
    null,
  ]);
  clearStopRequested('a');
  clearStopRequested('a');
  expect([before.has('a'), marked.has('a'), getStopRequests().has('a')]).toEqual([false, true, false]);
  // Marking and the first clearing each notify the listener. The second clearing changes nothing
  // and stays silent.
  expect(heard).toHaveBeenCalledTimes(2);
  end();
});

// A stop request belongs to the run if it isn't older than the start: 5 and 5 give “stopped”, but
// with a start at 6 the request was meant for an earlier run. If the start is unknown, the request
// counts.
test.each([
  [{ own: false, live: true }, null],
  [{ own: true, live: false, stoppedAt: 5 }, null],
  [{ own: true, live: true, startedAt: 5, stoppedAt: 5 }, 'stopped'],
  [{ own: true, live: true, startedAt: 6, stoppedAt: 5 }, 'stop'],
  [{ own: true, live: true, stoppedAt: 5 }, 'stopped'],
  [{ own: true, live: true, startedAt: 5 }, 'stop'],
])('for the run %j, the state of the stop button is %j', (run, state) => {
  expect(stopButtonState(run)).toBe(state);
});

test('links to the web pages follow the language of the app', () => {
  const german = legalPageUrl('terms', 'de');
  const english = legalPageUrl('terms', 'en');
  expect(german).toBe(english.replace('/legal/', '/de/legal/'));
  expect(localizeLegalUrl(`${german}?v=3#a`, 'en')).toBe(`${english}?v=3#a`);
  expect(localizeLegalUrl(english, 'de')).toBe(german);
  // Only legal pages on the app's own web address are translated. Another host, another path or
  // another port leaves the link as it is.
  for (const other of [
    'https://elsewhere.test/legal/terms',
    english.replace('/legal/', '/docs/'),
    english.replace('/legal', ':8443/legal'),
  ])
    expect(localizeLegalUrl(other, 'de')).toBe(other);
  expect(legalDocUrl({ document_type: 'terms', url: null }, 'de')).toBe(german);
  // The slash in the id is escaped, so the id stays a single path segment.
  expect(integrationPageUrl('a/b', 'en')).toMatch(/\/integrations\/a%2Fb$/);
});
