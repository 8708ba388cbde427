// @vitest-environment happy-dom
import type { AuditEntry } from '@shared/bolm-bridge';
import { expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { formatStorageSize } from '../storage/storage-size';
import { auditArgSummary, auditMethod, toolLabel } from './audit-lines';

// The rows fix the order of precedence. A text length hides the text itself, an empty command
// gives way to the path, and a command wins over a path even if it comes later. An `x` of 0 still
// counts as a coordinate.
test.each([
  [{ text_length: 42, text: 'secret' }, '42 Zeichen'],
  [{ command: '', path: '/tmp/a' }, '/tmp/a'],
  [{ path: '/tmp', command: 'ls' }, 'ls'],
  [{ keys: ['cmd', 'shift', 'p'] }, 'cmd + shift + p'],
  [{ x: 0, y: 20 }, '0, 20'],
  [{ app: { toString: 1 } }, '{"toString":1}'],
  [{ keys: ['cmd', { toString: 1 }] }, 'cmd + {"toString":1}'],
  [{ x: { toString: 1 }, y: 20 }, '{"toString":1}, 20'],
  [undefined, ''],
])('the log summarises an action’s arguments: %j', (args, expected) => {
  setLanguage('de');
  expect(auditArgSummary({ args })).toBe(expected);
});

// Only the word after the number changes; the shortened command stays as it was stored.
test('the length of a shortened text is shown in the page’s language', () => {
  setLanguage('en');
  expect(auditArgSummary({ args: { command: 'ls … (460 Zeichen)' } })).toBe('ls … (460 characters)');
});

test('the log names known devices and tools, and shows an unknown tool by its id', () => {
  setLanguage('de');
  // The cast is enough because `auditMethod` reads just these two fields.
  const method = (decidedOn: string) => auditMethod({ approvalMethod: 'user', decidedOn } as AuditEntry);
  expect([method('iphone'), method('fridge')]).toEqual(['Bestätigt auf dem iPhone', 'Bestätigt']);
  expect([toolLabel('os_scroll'), toolLabel('os_upload_file')]).toEqual(['Scrollen', 'os_upload_file']);
});

test('storage sizes are rounded, and formatted for the language', () => {
  const MB = 1024 ** 2;
  // 5,000,000 bytes are about 4.77 MB, hence 4.8. One byte less than a megabyte still counts in KB
  // and rounds up to 1,024, and 512 bytes show as 1 KB.
  const sizes = [null, 512, MB - 1, 5_000_000, 200 * MB, 2.5 * 1024 * MB];
  setLanguage('de');
  expect(sizes.map(formatStorageSize)).toEqual(['…', '1 KB', '1.024 KB', '4,8 MB', '200 MB', '2,5 GB']);
  setLanguage('en');
  expect(formatStorageSize(5_000_000)).toBe('4.8 MB');
});
