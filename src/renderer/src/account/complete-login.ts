import { translate } from '@/lib/texts/translate';
import {
  type EmailStatusHandOver,
  handOverEmailStatus,
  takeEmailStatusHandOver,
} from '@/store/session/email-status';
import { getBridge } from '@/store/state';
import type { AuthSession } from './auth-answer';

/** Passes a new session to the application process. Once that reports the change, the page starts the session. */
export async function handOverSession(
  { token, refreshToken }: Pick<AuthSession, 'token' | 'refreshToken'>,
  status: EmailStatusHandOver,
): Promise<void> {
  handOverEmailStatus(status);
  try {
    await getBridge()?.setSession({ token, refreshToken });
  } catch (failure) {
    // Drop the e-mail status, or it would be used for the next person who signs in.
    takeEmailStatusHandOver();
    throw failure;
  }
}

export const completeLogin = (session: AuthSession, typedEmail: string) =>
  handOverSession(session, {
    verified: session.emailVerified,
    email: session.email ?? typedEmail.trim().toLowerCase(),
  });

export const loginFailureText = (failure: unknown): string =>
  (failure instanceof Error && failure.message) || translate('login.failed');
