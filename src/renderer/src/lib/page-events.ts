import type { Channel, Message } from './records/messages';
import type { Org } from './records/people';
import type { Preview } from './records/previews';
import type { RunStep } from './records/runs';

/**
 * Window events for parts of the page that keep their own state, each with the type of its data. An event without its
 * optional data means that live events may have been missed during a disconnect, so the listener reloads everything.
 */
interface PageEvents {
  /** Agents may have worked during a disconnect. */
  'bolm-activity': undefined;
  'bolm-board': unknown;
  'bolm-context': { channelId: string; threadRootId?: string | null } | undefined;
  'bolm-memory': unknown;
  'bolm-preview':
    | { type: 'preview.updated' | 'preview.deleted'; data: Partial<Preview> & { id: string } }
    | undefined;
  /** The id of an agent that changed its own instructions or proposed a change, or whose proposal was decided on. */
  'bolm-instructions': unknown;
  'bolm-ssh-key': unknown;
  'bolm-message': Message;
  'bolm-agent-step': RunStep;
  /** Another device has taken over the call, or the service has ended it. */
  'bolm-call-ended': { call_id: string };
  /** Conversations that are no longer available, and those among them that the person had open. */
  'bolm-channels-gone': { gone: Channel[]; open: Channel[] };
  /** The direct conversation with an agent could not be opened. */
  'bolm-dm-failed': { agentId: string; failure: unknown };
  /** The person has lost access to their current organisation. `name` is missing if the page doesn't know it. */
  'bolm-org-lost': { name?: string };
  /** An organisation was created, but the page didn't switch to it because the person was busy elsewhere. */
  'bolm-org-ready': Org;
  /** The service refused a request because the e-mail address isn't verified. */
  'bolm-email-verify': undefined;
  /** The service refused a request because the person hasn't accepted the current legal documents. */
  'bolm-legal-consent': undefined;
  /** The service refused a request with status 401. */
  'bolm-unauthorised': undefined;
}

export const emitPageEvent = <Name extends keyof PageEvents>(
  name: Name,
  ...[detail]: undefined extends PageEvents[Name] ? [detail?: PageEvents[Name]] : [detail: PageEvents[Name]]
): void => void window.dispatchEvent(new CustomEvent(name, { detail }));

export function onPageEvent<Name extends keyof PageEvents>(
  name: Name,
  listener: (detail: PageEvents[Name]) => void,
): () => void {
  const handle = (event: Event) => listener((event as CustomEvent<PageEvents[Name]>).detail);
  window.addEventListener(name, handle);
  return () => window.removeEventListener(name, handle);
}
