import type { Human } from '@/lib/records/people';

/** This computer's zone, such as Europe/Berlin; null when the system names none. */
export function detectTimeZone(): string | null {
  try {
    const zone = new Intl.DateTimeFormat().resolvedOptions().timeZone;
    return typeof zone === 'string' && zone.includes('/') ? zone : null;
  } catch {
    return null;
  }
}

/** The zone when the service doesn't know it yet. */
export const timeZoneToUpdate = (
  human: Pick<Human, 'timezone'> | null | undefined,
  zone: string | null,
): string | null => (human && zone && human.timezone !== zone ? zone : null);
