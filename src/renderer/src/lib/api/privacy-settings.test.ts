/*
 * Checks how normalizePrivacySettings fills gaps and handles malformed values, first with the
 * short answer of an older service, then with one full of invalid entries. toMatchObject compares
 * just the fields named, so fields left out here aren't covered.
 */
import { expect, test } from 'vitest';
import { normalizePrivacySettings } from './privacy-settings';

// The switch arrives as 1, not as a boolean, and still has to become true. The missing auto_detect
// key is what makes the answer a legacy one.
test('if an older service sends only the main switch, the other settings have defaults', () => {
  expect(normalizePrivacySettings({ pseudonymization_enabled: 1 })).toMatchObject({
    enabled: true,
    legacy: true,
    auto_detect: false,
    images: true,
    configured: null,
    modules: [],
    mcp_known: false,
    availability: { auto_detect: { available: true, reason: null } },
    feedback_share_gate: { available: false, dpa_version: null },
  });
});

test('invalid settings of the service are dropped or replaced', () => {
  const settings = normalizePrivacySettings({
    enabled: false,
    pseudonymization_enabled: true,
    auto_detect: null,
    categories: { PER: false, XYZ: false },
    availability: { images: { reason: 'pii_unavailable' }, auto_detect: { available: null } },
    feedback_share: true,
    share_allowed: false,
    modules: [
      null,
      {
        name: 'mail',
        privacy: { data: ['public', 'files', 'files', 'nonsense'] },
        privacy_hint: { de: ' ' },
      },
      { name: 'art', enabled: false, privacy: { data: ['creative'] }, example: { en: '' } },
    ],
    mcp_servers: [{ id: '1', host: 'h' }, { name: 'no id' }],
  });
  // False in enabled wins over the older switch, and share_allowed wins over feedback_share. The
  // auto_detect key is present, though null, so the answer isn't legacy.
  expect(settings).toMatchObject({
    enabled: false,
    legacy: false,
    feedback_share: false,
    feedback_share_known: true,
    availability: { images: { available: false }, auto_detect: { available: false } },
    mcp_servers: [{ id: '1', name: 'h', enabled: true }],
  });
  expect(settings.categories).toMatchObject({ PER: false, ORG: true });
  // The null entry is dropped, and 'mail' loses the repeated and the unknown kind. Its 'files' is
  // personal, hence recommended, while 'creative' isn't. A blank hint disappears, but an empty
  // example stays.
  expect(settings.modules).toMatchObject([
    {
      display_name: 'mail',
      enabled: true,
      privacy_hint: {},
      privacy: { data: ['public', 'files'], recommended: true },
    },
    { enabled: false, example: { en: '' }, privacy: { declared: true, recommended: false } },
  ]);
  expect(settings.mcp_servers).toHaveLength(1);
});
