/*
 * Builds the reader for the state of a runtime, including its nested login and account.
 */
import type { RuntimeStatus } from '@/lib/records/runtimes';
import { number, orNull, record, text } from './reader';

/**
 * `state` is read as plain text, so a state that the type doesn't list is kept.
 */
export const readRuntimeStatus = record<RuntimeStatus>(
  { state: text },
  {
    error: orNull(text),
    auth_url: orNull(text),
    login: orNull(
      record<NonNullable<RuntimeStatus['login']>>(
        { user_code: text, verification_url: text, expires_in: number },
        {},
      ),
    ),
    account: orNull(
      record<NonNullable<RuntimeStatus['account']>>({}, { email: orNull(text), subscription: orNull(text) }),
    ),
    pseudonymization: orNull(text),
  },
);
