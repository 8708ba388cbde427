/** Seconds from now until an ISO time, rounded up; 0 when it has passed or is none. */
export function secondsUntil(iso: string | null | undefined, now: number): number {
  const left = Date.parse(iso ?? '') - now;
  return left > 0 ? Math.ceil(left / 1000) : 0;
}

/** The service's `retry_after` as a time; null when it says nothing usable. */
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
