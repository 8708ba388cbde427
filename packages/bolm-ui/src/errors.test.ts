/*
 * Checks both ways of explaining failures: by status, message and path for the service, and by the
 * response text for other servers.
 */
import { describe, expect, it } from 'vitest';
import { describeError, readRemoteError } from './errors';

// Each row holds a failure, then the expected kind, retry flag and detail. The two rows with 401
// differ in their path, which alone turns a signed-out state into a failed sign-in.
describe('describeError', () => {
  it.each([
    [{ status: 0 }, 'network', true, ''],
    [{ message: 'TypeError: Failed to fetch' }, 'network', true, ''],
    [{ message: 'net::ERR_NETWORK_CHANGED' }, 'network', true, ''],
    [{ status: 0, message: 'timed out' }, 'timeout', true, ''],
    [{ status: 401, message: 'Unauthorized', path: '/me' }, 'auth', false, ''],
    [{ status: 401, message: 'Wrong password', path: '/auth/login' }, 'unknown', true, ''],
    [{ status: 403, message: 'Only owners may do this' }, 'forbidden', false, 'Only owners may do this'],
    [{ status: 404, message: 'Not Found' }, 'missing', false, ''],
    [{ status: 413, message: 'Payload Too Large' }, 'tooLarge', false, ''],
    [{ status: 426 }, 'outdated', false, ''],
    [{ status: 429 }, 'tooMany', true, ''],
    [{ status: 500, message: '<!DOCTYPE html><h1>Oops</h1>' }, 'server', true, '500'],
    [{ status: 503, message: 'database is locked' }, 'maintenance', true, 'database is locked'],
    [{ status: 409, message: 'This handle is taken' }, 'unknown', true, ''],
    [{}, 'unknown', true, ''],
  ] as const)('describes %j as %s', (failure, kind, retry, detail) => {
    const german = describeError(failure, 'de');
    const english = describeError(failure, 'en');
    // Compares only these three fields, so the catalog's wording can change freely.
    expect(german).toMatchObject({ kind, retry, detail });
    // The chain yields an empty string as soon as one of the four texts is empty, which fails the
    // check.
    expect(german.title && german.text && english.title && english.text).toBeTruthy();
    // Catches a row whose text was copied without being translated.
    expect(german.text).not.toBe(english.text);
  });
});

// Each row holds the raw response, the text for people and the detail, which stays empty if it
// would only repeat the text.
it.each([
  ['', 'The server gave no reason.', ''],
  ['Mailbox is full', 'Mailbox is full', ''],
  ['{"error":{"message":"Mailbox is full"}}', 'Mailbox is full', '{"error":{"message":"Mailbox is full"}}'],
  ['connect ECONNREFUSED 10.0.0.1:993', 'The server can’t be reached.', 'connect ECONNREFUSED 10.0.0.1:993'],
  [
    '<html><body>nginx</body></html>',
    'The server answered with an error.',
    '<html><body>nginx</body></html>',
  ],
])('explains the error response %j of another server', (answer, text, detail) => {
  expect(readRemoteError(answer, 'en')).toEqual({ text, detail });
});
