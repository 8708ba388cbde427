/** Returns the kind of code that the person typed. Recovery codes never contain 0 or 1. */
export function classifyTwoFactorCode(text: string): 'totp' | 'recovery' | null {
  const code = text.toLowerCase().replace(/[\s-]/g, '');
  if (/^\d{6}$/.test(code)) return 'totp';
  return /^[2-9a-z]{16}$/.test(code) ? 'recovery' : null;
}
