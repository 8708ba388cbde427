/*
 * Checks how the wizard's answers turn into patches and new terms, and what happens when these are
 * sent. The planning tests pass settings and answers to `computePrivacySetup` and compare its
 * result, without any service. The order of the expected patches counts, because
 * `applyPrivacySetup` sends them one after the other. Only the last test needs a workspace with a
 * fake service, which fails for chosen terms.
 */
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { normalizePrivacySettings } from '@/lib/api/privacy-settings';
import { openWorkspace } from '@/store/testing/workspace';
import { applyPrivacySetup } from './apply';
import { computePrivacySetup } from './plan';

/**
 * Starts with protection and detection off. The reason 'needs_enabled' still counts as possible
 * detection, because the setup itself can switch protection on. `fields` replaces whole top-level
 * values, so `modules: []` leaves no modules and keeps them out of the expected patches.
 */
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
// Each row gives a name, changes to the record, the answers for people, sensitive data and images,
// and the patches in sending order. In the row about settings that need detection, `auto_detect`
// is already on, so the comparison yields only `images: false`, and the plan adds `auto_detect:
// true` to it.
test.each<[string, object, [boolean, boolean, boolean], object[]]>([
  ['nothing wanted, nothing on', {}, [no, no, no], []],
  [
    'everything off',
    { enabled: true, auto_detect: true },
    [no, no, no],
    [{ enabled: false }, { auto_detect: false }],
  ],
  [
    'people, also in images',
    {},
    [yes, no, yes],
    [{ enabled: true, modules: { mail: true, weather: false } }, { auto_detect: true }],
  ],
  [
    'names and contact details that were left out before',
    { categories: { PER: false, TEL: false, ORG: false, MED: false }, modules: [] },
    [yes, no, yes],
    [{ enabled: true }, { auto_detect: true, categories: { PER: true, TEL: true } }],
  ],
  [
    'sensitive data switches on its kinds and modules',
    {},
    [no, yes, no],
    [
      { enabled: true, modules: { mail: true, weather: false, books: true } },
      { auto_detect: true, images: false, categories: { MED: true } },
    ],
  ],
  [
    'no detection available',
    { availability: { auto_detect: { reason: 'pii_unavailable' } }, modules: [] },
    [yes, yes, yes],
    [{ enabled: true }],
  ],
  [
    'settings that need detection are sent with it',
    { enabled: true, auto_detect: true, modules: [] },
    [yes, no, no],
    [{ images: false, auto_detect: true }],
  ],
  ['nothing wanted, but never set up', { configured: false }, [no, no, no], [{ enabled: false }]],
])('derives the changes from three answers: %s', (_, fields, [people, sensitive, images], patches) => {
  const answers = { people, sensitive, images, terms: [] };
  expect(computePrivacySetup(record(fields), answers, []).patches).toEqual(patches);
});

test('a new term needs pseudonymisation, but no detection', () => {
  // The entries mix commas, semicolons, empty lines and repeated words. `images: yes` has no
  // effect here, because nothing asks for detection.
  const answers = {
    people: no,
    sensitive: no,
    images: yes,
    terms: ['Kranich, kranich;Falke\n\nKranich', 'Milan'],
  };
  const plan = (known: string[]) => computePrivacySetup(record({ modules: [] }), answers, known);
  // 'falke' is known despite its case and space, and Kranich counts once, which leaves two terms.
  // They alone switch protection on.
  expect(plan([' falke'])).toMatchObject({ terms: ['Kranich', 'Milan'], patches: [{ enabled: true }] });
  // With all three terms known, nothing is left to add, so `enabled` stays false and there is
  // nothing to send.
  expect(plan(['Milan', 'Falke', 'Kranich'])).toMatchObject({ terms: [], patches: [] });
});

test('returns the terms that were created, even if a later one fails', async () => {
  const createPrivacyEntity = vi.fn(async (_org: string, entity_value: string, entity_type: string) => {
    // Status 409 means that the term already exists, so it is skipped and the setup goes on. The
    // error for 'Milan' stops it.
    if (entity_value === 'Falke') throw new ApiError(409, '');
    if (entity_value === 'Milan') throw new ApiError(0, '');
    return { id: entity_value, entity_value, entity_type };
  });
  openWorkspace({ createPrivacyEntity });
  const terms = ['Falke', 'Kranich', 'Milan', 'Star'];
  // The promise resolves even though a step failed. The error comes back as `failure`, so the
  // caller still learns about 'Kranich'.
  await expect(applyPrivacySetup('o', { patches: [], terms }, false)).resolves.toEqual({
    settings: null,
    terms: [{ id: 'Kranich', entity_value: 'Kranich', entity_type: 'custom' }],
    failure: expect.objectContaining({ status: 0 }),
  });
  // Falke, Kranich and Milan were tried. Star comes after the failure and is never sent.
  expect(createPrivacyEntity).toHaveBeenCalledTimes(3);
});
