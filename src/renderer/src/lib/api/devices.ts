/*
 * Lists and removes devices, and reports decisions on approvals and saved files. Both list methods
 * unwrap `devices` without a reader, so nothing here checks the entries.
 */
import { path } from './path';
import { listOf } from './responses';
import type { Transport } from './transport';

/**
 * Members not named here are allowed as unknown and must be narrowed before use.
 */
export interface Device {
  device_id: string;
  name: string;
  online: boolean;
  [field: string]: unknown;
}

export const deviceEndpoints = (api: Transport) => ({
  listDevices: async () => listOf<Device>(await api.req('GET', '/bolm/devices'), 'devices'),
  /** Returns the remaining devices. */
  forgetDevice: async (device: string) =>
    listOf<Device>(await api.req('DELETE', path`/bolm/devices/${device}`), 'devices'),
  decideOsApproval: async (approval: string, allow: boolean, device: string): Promise<void> => {
    await api.req('POST', path`/bolm/os/approvals/${approval}/decide`, { allow, device });
  },
  markDeviceFileSaved: async (
    file: string,
    record: { device: string; device_name: string | null; via: 'chat' },
  ): Promise<void> => {
    await api.req('POST', path`/bolm/device-files/${file}/saved`, record);
  },
});
