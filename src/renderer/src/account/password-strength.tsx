/*
 * Rates a password as it is typed and shows the score as a data attribute and a label.
 */
import { translate } from '@/lib/texts/translate';

/** Returns 0 for no password, otherwise 1 (weak) to 4 (strong). */
function passwordStrength(password: string): 0 | 1 | 2 | 3 | 4 {
  const { length } = password;
  if (length === 0) return 0;
  // Six lower-case letters earn one point; twelve characters with both cases and a digit earn
  // four. All five points are capped at 4.
  const points = [
    length >= 6,
    length >= 10,
    /[A-Z]/.test(password) && /[a-z]/.test(password),
    /[^A-Za-z_]/.test(password),
    length >= 16,
  ];
  return Math.min(4, Math.max(1, points.filter(Boolean).length)) as 1 | 2 | 3 | 4;
}

export function PasswordStrengthMeter({ pw }: { pw: string }) {
  const score = passwordStrength(pw);
  return (
    <div className="ob-strength" data-s={score} aria-live="polite">
      <i />
      <i />
      <i />
      <i />
      {score !== 0 && <span>{translate(`auth.strength${score}`)}</span>}
    </div>
  );
}
