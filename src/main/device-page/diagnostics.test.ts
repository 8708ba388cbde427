/*
 * Checks the support text and the Windows naming against fixed values. One shared set of facts
 * feeds the full-text test and, with only its last error replaced, the redaction cases, so
 * changing a fact can affect both. The expected texts are exact, down to the rounding.
 */
import { expect, test } from 'vitest';
import { diagnosticsLines, systemName } from './diagnostics';

const facts = {
  info: {
    version: '2.0.10',
    runtimeVersion: '45.0.0',
    os: 'macOS 15.4',
    arch: 'arm64',
    packaged: false,
    helpers: [
      { name: 'os-input', ok: true },
      { name: 'key-watch', ok: false },
    ],
    storage: { data: 1_600_000, cache: null },
  },
  engine: '150.0',
  locale: 'de-CH',
  device: {
    supported: true,
    enabled: true,
    status: 'online',
    transport: 'ws',
    deviceId: 'd',
    name: 'Miras Mac',
    lastError: 'kurz weg',
    lastRequestAt: null,
  },
  autoStart: null,
  uptimeSeconds: 89,
} satisfies Parameters<typeof diagnosticsLines>[0];

test('the diagnostics text says what is missing or unknown', () => {
  // The sizes and times are rounded: 1,600,000 / 1,048,576 gives 1.5 MB, and 89 s are 1.48 min,
  // shown as 1.
  const text = diagnosticsLines(facts);
  expect(text.split('\n')).toEqual([
    'Zavi Bolm 2.0.10 (Entwicklung)',
    'System: macOS 15.4, arm64',
    'Electron: 45.0.0, Chromium 150.0',
    'Sprache: de-CH',
    'Gerät für Agents: an, online (ws), Fehler: kurz weg',
    'Hilfsprogramme: os-input ok, key-watch fehlt',
    'Beim Anmelden starten: nicht verfügbar',
    'Speicher: Daten 1.5 MB, Zwischenspeicher ?',
    'Läuft seit: 1 min',
  ]);
});

// A match takes the whole run of non-space characters, so the full stop after the mail address
// goes too. `net::ERR_CONNECTION_RESET` stays because no digit follows its colons.
test.each([
  ['GET /agents/pending-tools?agent_id=bolm-1f0c: HTTP 500', 'GET … HTTP 500'],
  ['getaddrinfo ENOTFOUND api.example.com', 'getaddrinfo ENOTFOUND …'],
  ['connect ECONNREFUSED 10.0.0.7:443', 'connect ECONNREFUSED …'],
  ['Bitte bestätige mira@example.com.', 'Bitte bestätige …'],
  ['net::ERR_CONNECTION_RESET', 'net::ERR_CONNECTION_RESET'],
])('the diagnostics text omits addresses and ids from the last error: %s', (lastError, kept) => {
  const text = diagnosticsLines({ ...facts, device: { ...facts.device, lastError } });
  // The line break proves that nothing is left behind the kept text.
  expect(text).toContain(`Fehler: ${kept}\n`);
});

test('Windows 11 is recognised by its build number', () => {
  // 22000 is the lowest build that counts as Windows 11.
  expect(systemName('win32', '', '', '10.0.22000')).toBe('Windows 11 (10.0.22000)');
  expect(systemName('win32', '', '', '10.0.19045')).toBe('Windows 10 (10.0.19045)');
});
