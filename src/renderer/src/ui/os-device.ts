import type { TextKey } from '@/lib/texts/translate';
import './os-device-texts';

const OS_DEVICE_KINDS = ['mac', 'windows', 'iphone', 'android', 'web'] as const;
export type OsDeviceKind = (typeof OS_DEVICE_KINDS)[number];

/** Returns whether there is a name for the kind of device on which a person decided about an agent's action. */
export const isKnownOsDevice = (kind: unknown): kind is OsDeviceKind =>
  (OS_DEVICE_KINDS as readonly unknown[]).includes(kind);

export const osDeviceKey = (kind: OsDeviceKind): TextKey => `osApproval.device.${kind}`;
