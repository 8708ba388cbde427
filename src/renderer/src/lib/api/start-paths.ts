import { path, query } from './path';

/** The paths of the requests at every start. The page sends them early, and the client uses their responses later. */
export const EMAIL_STATUS = '/auth/email/status';
export const PROFILE = '/auth/user/profile';
export const ORGS = '/orgs';
export const AGENTS = '/bolm/agents';
export const CHANNELS = '/bolm/channels';
export const HUMANS = '/bolm/humans';

export interface MessagePage {
  before?: string;
  after?: string;
  around?: string;
  limit?: number;
  thread_root_id?: string | null;
}

export function messagesPath(channel: string, page: MessagePage = {}): string {
  const { before, after, around, limit = 50, thread_root_id } = page;
  const search = query({ before, after, around, limit: String(limit), thread_root_id });
  return `${path`/bolm/channels/${channel}/messages`}?${search}`;
}
