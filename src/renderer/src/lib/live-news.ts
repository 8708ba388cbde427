import type { Channel, Message } from './records/messages';
import type { Org } from './records/people';
import type { Preview } from './records/previews';
import type { RunStep } from './records/runs';

/**
 * What the service tells for views that keep a state of their own: every such event, with what it carries. Without that,
 * events were missed while the connection was away, and the view reads anew all that they would have changed.
 */
interface LiveNews {
  /** Agents may have worked while the connection was away. */
  'bolm-activity': undefined;
  'bolm-board': unknown;
  'bolm-context': { channelId: string; threadRootId?: string | null } | undefined;
  'bolm-memory': unknown;
  'bolm-preview':
    | { type: 'preview.updated' | 'preview.deleted'; data: Partial<Preview> & { id: string } }
    | undefined;
  /** An agent, by its id, has changed its own instructions or proposes to, or somebody has decided about that. */
  'bolm-instructions': unknown;
  'bolm-ssh-key': unknown;
  'bolm-message': Message;
  'bolm-agent-step': RunStep;
  /** Another device has taken the call over, or the service has ended it. */
  'bolm-call-ended': { call_id: string };
  /** The conversation that the person was in has gone. */
  'bolm-channel-gone': Channel;
  /** The first conversation with an agent could not be made. */
  'bolm-dm-failed': { agentId: string; failure: unknown };
  /** The organisation that the person was in is closed to them; without a name when nobody here knows it any more. */
  'bolm-org-lost': { name?: string };
  /** A new organisation, while the person was busy elsewhere. */
  'bolm-org-ready': Org;
  /** A request was refused because the address is not verified, or for want of consent. */
  'bolm-email-verify': undefined;
  'bolm-legal-consent': undefined;
  /** A request was refused for want of a sign-in. */
  'bolm-unauthorised': undefined;
}

export const tellNews = <Name extends keyof LiveNews>(
  name: Name,
  ...[detail]: undefined extends LiveNews[Name] ? [detail?: LiveNews[Name]] : [detail: LiveNews[Name]]
): void => void window.dispatchEvent(new CustomEvent(name, { detail }));

export function onNews<Name extends keyof LiveNews>(
  name: Name,
  listener: (detail: LiveNews[Name]) => void,
): () => void {
  const hear = (event: Event) => listener((event as CustomEvent<LiveNews[Name]>).detail);
  window.addEventListener(name, hear);
  return () => window.removeEventListener(name, hear);
}
