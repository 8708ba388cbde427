/*
 * Builds the readers for the state of a screen and for the ticket with its socket address.
 */
import type { ScreenStatus, ScreenTicket } from '@/lib/records/screen';
import { exactly, flag, number, orNull, record } from './reader';

const socketAddress = (value: unknown) =>
  typeof value === 'string' && /^wss?:\/\//i.test(value) ? value : undefined;

export const readScreenStatus = record<ScreenStatus>(
  { enabled: flag, running: flag, width: number, height: number, can_control: flag },
  { memory_used_mb: orNull(exactly('number')), memory_limit_mb: orNull(exactly('number')) },
);

export const readScreenTicket = record<ScreenTicket>({ url: socketAddress, can_control: flag }, {});
