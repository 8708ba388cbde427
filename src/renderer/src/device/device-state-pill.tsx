/*
 * Turns a device status into a colored chip in two steps, from status to tone and from tone to
 * chip color.
 */
import type { DeviceState } from '@shared/bolm-bridge';
import { StatusChip } from 'bolm-ui/badge';
import { translate } from '@/lib/texts/translate';

type Tone = 'ok' | 'wait' | 'err' | 'off';

/**
 * Partial on purpose: a status without an entry, such as `off`, gets the neutral tone.
 */
const DEVICE_STATE_TONES: Partial<Record<DeviceState['status'], Tone>> = {
  online: 'ok',
  connecting: 'wait',
  'signed-out': 'err',
};
const CHIP_TONES = { ok: 'ok', wait: 'warn', err: 'error', off: 'neutral' } as const;

export const Pill = ({ tone, children }: { tone: Tone; children: string }) => (
  <StatusChip dot tone={CHIP_TONES[tone]}>
    {children}
  </StatusChip>
);

export const DeviceStatePill = ({ status }: Pick<DeviceState, 'status'>) => (
  <Pill tone={DEVICE_STATE_TONES[status] ?? 'off'}>{translate(`mac.status.${status}`)}</Pill>
);
