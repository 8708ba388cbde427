import type { Human } from '@/lib/records/people';

/** Returns this computer's time zone, such as Europe/Berlin, or null if the system doesn't name one. */
export function detectTimeZone(): string | null {
  try {
    const zone = new Intl.DateTimeFormat().resolvedOptions().timeZone;
    return typeof zone === 'string' && zone.includes('/') ? zone : null;
  } catch {
    return null;
  }
}

/** Returns the time zone if the service has to be told about it, otherwise null. */
export const timeZoneToUpdate = (
  human: Pick<Human, 'timezone'> | null | undefined,
  zone: string | null,
): string | null => (human && zone && human.timezone !== zone ? zone : null);
