import { translate } from '@/lib/texts/translate';
import { type EmailStatusHandOver, handOverEmailStatus, takeEmailStatusHandOver } from '@/store/email-status';
import { getBridge } from '@/store/state';
import type { AuthSession } from './auth-answer';

/** From here the application process takes over: it announces the session, and the page starts anew with it. */
export async function handOverSession(
  { token, refreshToken }: Pick<AuthSession, 'token' | 'refreshToken'>,
  status: EmailStatusHandOver,
): Promise<void> {
  handOverEmailStatus(status);
  try {
    await getBridge()?.setSession({ token, refreshToken });
  } catch (failure) {
    // It would otherwise speak for whoever signs in next.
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
