import type { IconName } from 'bolm-ui/icon-names';
import type { TextKey } from '@/lib/texts/translate';
import './texts';

/** The parts of a person's devices that agents can get access to, in the order in which they are shown and stored. */
export const DEVICE_ACCESS_AREAS = [
  'calendar',
  'reminders',
  'contacts',
  'location',
  'photos',
  'shortcuts',
] as const;

export type DeviceArea = (typeof DEVICE_ACCESS_AREAS)[number];

export const macPermissionIcons: Record<DeviceArea, IconName> = {
  calendar: 'calendar',
  reminders: 'checklist',
  contacts: 'user',
  location: 'pin',
  photos: 'image',
  shortcuts: 'bolt',
};

export const DEVICE_AREA_TEXTS: Record<DeviceArea, { title: TextKey; hint: TextKey }> = {
  calendar: { title: 'mac.access.calendar', hint: 'mac.access.calendarHint' },
  reminders: { title: 'mac.access.reminders', hint: 'mac.access.remindersHint' },
  contacts: { title: 'mac.access.contacts', hint: 'mac.access.contactsHint' },
  location: { title: 'mac.access.location', hint: 'mac.access.locationHint' },
  photos: { title: 'mac.access.photos', hint: 'mac.access.photosHint' },
  shortcuts: { title: 'mac.access.shortcuts', hint: 'mac.access.shortcutsHint' },
};
