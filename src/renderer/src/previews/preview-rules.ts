import type { Preview } from '@/lib/records/previews';
import { type TextKey, translate } from '@/lib/texts/translate';
import { dayKey, formatClock } from '@/ui/dates';

/** A preview as stored in a message. Only its id is certain; the other fields can be loaded from the service. */
export type KnownPreview = Partial<Preview> & Pick<Preview, 'id'>;

export type PreviewState = 'gone' | 'live' | 'start' | 'err' | 'stop';

/** `asked` means that the agent was asked to start the preview again. */
export function previewState({ status, stop_reason, status_detail }: KnownPreview, asked: boolean) {
  if (status === 'deleted') return 'gone';
  if (status === 'live') return 'live';
  if (asked) return 'start';
  return status === 'stopped' && !stop_reason && status_detail ? 'err' : 'stop';
}

export const PREVIEW_STATE_KEYS: Record<PreviewState, TextKey> = {
  gone: 'preview.deleted',
  live: 'pva.live',
  start: 'pva.starting',
  err: 'pva.error',
  stop: 'pva.stopped',
};

type StopReason = Preview['stop_reason'];

export const previewStopNoteKey = (reason: StopReason): TextKey => `pva.note.${reason ?? 'ended'}`;
export const previewStopTextKey = (reason: StopReason): TextKey => `pva.stopText.${reason ?? 'ended'}`;

export const previewTitle = (preview: KnownPreview): string => preview.title || translate('preview.untitled');

/** Says whether the preview is a server or static files, and names its port or folder. */
export const previewKindLine = ({ kind, port, path }: KnownPreview): string =>
  kind === 'server'
    ? translate('preview.server', { port: port ?? '' })
    : translate('preview.static', { path: path || '.' });

export const urlHost = (address: string): string => URL.parse(address)?.host ?? address;

export function urlPath(address: string): string {
  const path = URL.parse(address)?.pathname ?? '';
  return path === '/' ? '' : path;
}

/** Formats the time at which a link expires. */
export function formatPreviewTime(time: string): string {
  const date = new Date(time);
  const clock = formatClock(date);
  const tomorrow = new Date();
  tomorrow.setDate(tomorrow.getDate() + 1);
  if (dayKey(date) === dayKey(new Date())) return translate('preview.today', { time: clock });
  if (dayKey(date) === dayKey(tomorrow)) return translate('preview.tomorrow', { time: clock });
  const day = date.toLocaleDateString(undefined, { weekday: 'short', day: 'numeric', month: 'short' });
  return `${day}, ${clock}`;
}
