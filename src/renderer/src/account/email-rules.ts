/** Returns the seconds until an ISO time, rounded up; 0 if it has passed or is invalid. */
export function secondsUntil(iso: string | null | undefined, now: number): number {
  const left = Date.parse(iso ?? '') - now;
  return left > 0 ? Math.ceil(left / 1000) : 0;
}

/** Converts the service's `retry_after`, in seconds, to an ISO time; null if it is invalid. */
export function retryAfterToIso(seconds: unknown, now: number): string | null {
  const wait = typeof seconds === 'string' && seconds.trim() ? Number(seconds) : seconds;
  if (typeof wait !== 'number' || !Number.isFinite(wait) || wait <= 0) return null;
  const time = new Date(now + Math.ceil(wait) * 1000);
  return Number.isNaN(time.getTime()) ? null : time.toISOString();
}

export const formatMinutesSeconds = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

export const formatCountdown = (seconds: number): string =>
  seconds < 60 ? `${seconds} s` : formatMinutesSeconds(seconds);

export const isEmailAddress = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim());

export const normalizeEmail = (text: string): string => text.trim().toLowerCase();
