import type { Message } from './records/messages';
import type { Preview } from './records/previews';
import type { RunStep } from './records/runs';

/** What the service tells for views that keep a state of their own: every such event, with what it carries. */
interface LiveNews {
  'bolm-board': unknown;
  'bolm-context': { channelId: string; threadRootId?: string | null };
  'bolm-memory': unknown;
  'bolm-preview': { type: 'preview.updated' | 'preview.deleted'; data: Partial<Preview> & { id: string } };
  'bolm-ssh-key': unknown;
  'bolm-message': Message;
  'bolm-agent-step': RunStep;
  /** Another device has taken the call over, or the service has ended it. */
  'bolm-call-ended': { call_id: string };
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
