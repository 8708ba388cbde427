/*
 * Runs sendInvitations with three addresses against a mock whose second call fails, and checks
 * which addresses count as sent or failed.
 */
import { expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError, NO_RESPONSE, TIMED_OUT_TEXT } from '@/lib/api/api-error';
import { setApi } from '@/store/state';
import { sendInvitations } from './send-invitations';

test.each([
  ['refused', new ApiError(422, 'No such domain'), { sent: ['a@x', 'c@x'], failed: ['b@x'] }],
  // After a timeout, the last invitation isn't tried, because it would probably time out too.
  ['never answered', new ApiError(NO_RESPONSE, TIMED_OUT_TEXT), { sent: ['a@x'], failed: ['b@x', 'c@x'] }],
])(
  'a refused invitation doesn’t stop the next one, but a timeout does: %s',
  async (_name, failure, expected) => {
    // After the two prepared results the mock returns undefined, which counts as success. So "c@x"
    // is sent after a refusal, but after a timeout it fails without a call.
    const inviteOrgMember = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(failure);
    setApi({ inviteOrgMember } as unknown as ApiClient);
    const { sent, failed } = await sendInvitations('org', ['a@x', 'b@x', 'c@x'], 'member');
    expect({ sent, failed: failed.map(({ email }) => email) }).toEqual(expected);
  },
);
