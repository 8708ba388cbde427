/*
 * Provides the requests for an agent's screen: reading its status, getting a ticket, starting,
 * stopping and deleting the profile. Status and ticket pass through readers.
 */
import { readScreenStatus, readScreenTicket } from '@/lib/readers/screen';
import { path } from './path';
import { LONG_TIMEOUT } from './timeout';
import type { Transport } from './transport';

export const agentScreenEndpoints = (api: Transport) => ({
  getScreen: async (agent: string) => api.read(readScreenStatus, 'GET', path`/bolm/agents/${agent}/screen`),
  screenTicket: async (agent: string) =>
    api.read(readScreenTicket, 'POST', path`/bolm/agents/${agent}/screen/ticket`),
  // Starting gets `LONG_TIMEOUT` instead of the transport's default. The `undefined` before it
  // fills the place of the body.
  startScreen: async (agent: string) =>
    api.req('POST', path`/bolm/agents/${agent}/screen/start`, undefined, LONG_TIMEOUT),
  stopScreen: async (agent: string): Promise<void> => {
    await api.req('POST', path`/bolm/agents/${agent}/screen/stop`);
  },
  deleteScreenProfile: async (agent: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/agents/${agent}/screen/profile`);
  },
});
