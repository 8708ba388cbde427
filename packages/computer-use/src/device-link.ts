import type { DeviceState } from '@shared/bolm-bridge';
import type { Host } from '@shared/ipc/host';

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

export function initDevice(_host: Host): void {}

export function onAuthChanged(): void {}
