/*
 * Checks the rules behind the privacy settings without rendering anything. One group folds edits
 * into a pending patch, counts it and applies it to a normalised record; another compares edits
 * with what a save has sent. The rest checks why controls are locked and where a term is found in
 * a text. Most cases start from the record that the settings helper builds, so expected patches
 * only make sense against its values.
 */
import { expect, test } from 'vitest';
import { normalizePrivacySettings } from '@/lib/api/privacy-settings';
import {
  applyPrivacyPatch,
  mergePrivacyEdits,
  type PrivacyEdit,
  privacyChangeCount,
  privacyEditsAfterSave,
  privacySettingsDiff,
  withoutPrivacyEdits,
} from './changes';
import { type PrivacyControl, privacyLockReason, privacyOptionActive } from './locks';
import { findTermSpans } from './vocabulary';

/**
 * The given fields are spread last, so a case can override a default. Modules without an enabled
 * flag count as on: switching all modules on therefore leaves just art as a change.
 */
const settings = (fields: object = {}) =>
  normalizePrivacySettings({
    enabled: true,
    auto_detect: true,
    modules: [{ name: 'mail' }, { name: 'chat' }, { name: 'art', enabled: false }],
    mcp_servers: [{ id: 's1' }],
    ...fields,
  });

// Each row holds a name, the edits in the order they are made, the patch that should remain and
// the number of changes shown for it.
test.each<[string, PrivacyEdit[], object, number]>([
  ['switched off and on again', [{ enabled: false }, { enabled: true }], {}, 0],
  ['all modules on', [{ all_modules: true }], { modules: { art: true } }, 1],
  [
    'all modules off except one',
    [{ all_modules: false, modules: { mail: true } }],
    { modules: { chat: false } },
    1,
  ],
  [
    'unknown modules and servers',
    [{ modules: { gone: true }, mcp_servers: { x: { enabled: false } } }],
    {},
    0,
  ],
  [
    'sharing switched on, with the agreement',
    [{ feedback_share: true, feedback_share_ack: 3 }],
    { feedback_share: true, feedback_share_ack: 3 },
    1,
  ],
  [
    'sharing switched on and off again',
    [{ feedback_share: true, feedback_share_ack: 3 }, { feedback_share: false }],
    {},
    0,
  ],
  ['all servers off', [{ all_mcp_servers: false }], { mcp_servers: { s1: { enabled: false } } }, 1],
])('only differences from the saved settings are pending: %s', (_, edits, patch, count) => {
  const record = settings();
  // Each edit is merged into the result of the previous one, while the saved record stays the
  // base. With all modules off except mail, mail matches its saved value and art is already off,
  // so the patch holds only chat.
  const pending = edits.reduce((now, edit) => mergePrivacyEdits(record, now, edit), {});
  expect(pending).toEqual(patch);
  // The count isn't the number of keys: sharing and its agreement are two keys but one change.
  expect(privacyChangeCount(pending)).toBe(count);
  // Once the patch is applied, comparing the result with the same patch must leave nothing over.
  expect(privacySettingsDiff(applyPrivacyPatch(record, pending), pending)).toEqual({});
});

test('edits made during a save remain edits', () => {
  // The images edit was sent but then taken back during the save, and chat was switched off after
  // sending.
  const sent = { enabled: false, images: false, modules: { mail: false } };
  const now = { enabled: false, modules: { mail: false, chat: false } };
  // The save stores images as false, so going back needs an explicit true. Values equal to the
  // sent ones drop out.
  expect(privacyEditsAfterSave(now, sent)).toEqual({ images: true, modules: { chat: false } });
  // Edits are removed by key, whatever their value: enabled goes although one side says false and
  // the other true.
  expect(withoutPrivacyEdits(now, { enabled: true, modules: { chat: true } })).toEqual({
    modules: { mail: false },
  });
});

const unavailable = (reason: string) => ({ availability: { auto_detect: { reason }, images: { reason } } });

// The last two columns are the expected lock reason and whether an option that is wanted on takes
// effect. They are independent: missing consent locks detection that is off, yet the option still
// counts as active.
test.each<[string, object, PrivacyControl, string | null, boolean]>([
  ['pseudonymisation is off', { enabled: false }, 'modules', 'needs_enabled', false],
  ['not locked', {}, 'modules', null, true],
  ['detection is off', { auto_detect: false, ...unavailable('x') }, 'images', 'needs_auto_detect', false],
  ['detection is unavailable', unavailable('pii_unavailable'), 'categories', 'pii_unavailable', false],
  ['no consent, but already on', unavailable('consent_required'), 'auto_detect', null, true],
  [
    'no consent, and off',
    { auto_detect: false, ...unavailable('consent_required') },
    'auto_detect',
    'consent_required',
    true,
  ],
  ['the service’s reason ignores unsaved edits', unavailable('needs_enabled'), 'images', null, true],
])('returns why a control is locked: %s', (_, fields, control, reason, active) => {
  expect(privacyLockReason(settings(fields), control)).toBe(reason);
  expect(privacyOptionActive(settings(fields), control, true)).toBe(active);
});

test('with a service that has only the main switch, all other controls are locked', () => {
  const legacy = normalizePrivacySettings({ pseudonymization_enabled: true });
  expect(privacyLockReason(legacy, 'modules')).toBe('server_outdated');
});

test('finds a term at the right position, even after letters that get longer in lower case', () => {
  // The first letter becomes two code units in lower case, so a search in the lowered text alone
  // would report 3 instead of 2. The spaces around the term are ignored, and the end is exclusive.
  expect(findTermSpans('İ ANNA, anna', ' Anna ', 'PER_1')).toEqual([
    { start: 2, end: 6, original: 'ANNA', placeholder: 'PER_1' },
    { start: 8, end: 12, original: 'anna', placeholder: 'PER_1' },
  ]);
  // Matches don't overlap, otherwise this text would give three.
  expect(findTermSpans('aaaa (x)', 'aa', '')).toHaveLength(2);
  expect(findTermSpans('a (x)', '(x)', '')).toHaveLength(1);
  // A term of spaces only is empty after trimming and must not match, even where the text contains
  // those spaces.
  expect(findTermSpans('a  b', '  ', '')).toEqual([]);
});
