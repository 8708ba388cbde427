import { expect, test } from 'vitest';
import { normalizePrivacySettings } from '@/lib/api/privacy-settings';
import { computePrivacySetup } from './plan';

const record = (fields: object = {}) =>
  normalizePrivacySettings({
    enabled: false,
    auto_detect: false,
    categories: { MED: false },
    availability: { auto_detect: { reason: 'needs_enabled' } },
    modules: [
      { name: 'mail', enabled: false },
      { name: 'weather', privacy: { data: [] } },
      { name: 'books', enabled: false, privacy: { data: ['finance'], recommended: false } },
    ],
    ...fields,
  });

const [yes, no] = [true, false];
test.each<[string, object, [boolean, boolean, boolean], object[]]>([
  ['nothing wanted, nothing on', {}, [no, no, no], []],
  [
    'everything off',
    { enabled: true, auto_detect: true },
    [no, no, no],
    [{ enabled: false }, { auto_detect: false }],
  ],
  [
    'people in pictures',
    {},
    [yes, no, yes],
    [{ enabled: true, modules: { mail: true, weather: false } }, { auto_detect: true }],
  ],
  [
    'sensitive data brings its kinds and its modules',
    {},
    [no, yes, no],
    [
      { enabled: true, modules: { mail: true, weather: false, books: true } },
      { auto_detect: true, images: false, categories: { MED: true } },
    ],
  ],
  [
    'no detection to be had',
    { availability: { auto_detect: { reason: 'pii_unavailable' } }, modules: [] },
    [yes, yes, yes],
    [{ enabled: true }],
  ],
  [
    'detection goes along with what needs it',
    { enabled: true, auto_detect: true, modules: [] },
    [yes, no, no],
    [{ images: false, auto_detect: true }],
  ],
  ['said once that nothing is wanted', { configured: false }, [no, no, no], [{ enabled: false }]],
])('three answers: %s', (_, fields, [people, sensitive, images], patches) => {
  expect(computePrivacySetup(record(fields), { people, sensitive, images }).patches).toEqual(patches);
});
