import type { DeviceState } from '@shared/bolm-bridge';

export interface DeviceLinkAccess {
  apiUrl: string;
  wsUrl: string;
  getToken(): string | null;
}

/** Agents can't operate this computer yet, and every page is told so. */
const state: DeviceState = {
  supported: false,
  enabled: false,
  status: 'unsupported',
  transport: null,
  deviceId: '',
  name: '',
  lastError: null,
  lastRequestAt: null,
};

export const getDeviceState = (): DeviceState => state;

export function initDevice(_access: DeviceLinkAccess): void {}

export function onAuthChanged(): void {}
