/*
 * Handles a message's files from upload to deletion, and passes previews, downloads, sharing and
 * saving to the application process where its bridge offers them. Relative addresses are made
 * absolute first, and downloads also get a `dl=1` parameter. Where the bridge has no save method,
 * a download falls back to a link in the page. Failures of bridge calls become result values, so
 * callers can show them without catching anything. Saving an agent's file also reports the device
 * to the service, without making the caller wait.
 */
import { previewKind } from '@shared/attachment-rules';
import type { AttachmentRef, SavedDownload, Unsubscribe } from '@shared/bolm-bridge';
import { deleteWithRetry } from '@/lib/api/api-error';
import { readStored, writeStored } from '@/lib/page-storage';
import { readAttachment } from '@/lib/readers/messages';
import type { Attachment, Message } from '@/lib/records/messages';
import { findMessage } from '@/store/conversations/message-lists';
import { applyMessageUpdate } from '@/store/conversations/messages';
import { contextKey } from '@/store/place/context';
import { getApi, getBridge, getPlatformConfig, getState, setState } from '../state';

/**
 * This is 20 MiB, or 20,971,520 bytes.
 */
export const MAX_ATTACHMENT_BYTES = 20 * 1024 * 1024;
export const MAX_ATTACHMENTS = 10;

// Uploads

export const startUpload = (
  channelId: string,
  file: Blob,
  name: string,
  onProgress?: (sent: number) => void,
) => {
  // Only the promise is converted into the page's own record. `abort` is passed on unchanged and
  // still acts on the original request.
  const { promise, abort } = getApi()!.uploadAttachment(channelId, file, name, onProgress);
  return { promise: promise.then(readAttachment), abort };
};

/** Deletes an upload that won't be sent. A failure doesn't matter, because the service later deletes it anyway. */
export const deleteUpload = async (attachmentId: string): Promise<void> =>
  getApi()
    ?.deleteAttachment(attachmentId)
    .catch(() => {});

/**
 * The key depends on the current context, so it is built anew at each call. The hint can appear
 * again after a switch to another organisation.
 */
const imageHintKey = () => `bolm.imageHint.${contextKey(getState().contextOrgId)}`;
export const imageHintShown = (): boolean => readStored(imageHintKey()) === '1';
export const markImageHintShown = (): void => writeStored(imageHintKey(), '1');

/** Deletes a sent file for everyone. If its message isn't given, the page only removes the file from file lists. */
export async function removeSentAttachment(attachmentId: string, message?: Message | null): Promise<void> {
  // Read once before the request, so that a retry still names the same organisation if the person
  // switches in the meantime.
  const { contextOrgId } = getState();
  const answer = await deleteWithRetry(() => getApi()!.deleteSentAttachment(attachmentId, contextOrgId));
  // If the service returns the changed message, that version is used and no mark is made here.
  if (answer) return applyMessageUpdate(answer);
  if (message) {
    // The message may have changed during the request. Building on the version passed in would
    // undo such a change, so it is used only if the lists no longer contain the message.
    const now = findMessage(message.channel_id, message.id, message.thread_root_id) ?? message;
    return applyMessageUpdate(withoutAttachment(now, attachmentId));
  }
  // Without a message there is nothing to mark, so the id is recorded for the file lists. The
  // nested objects are copied to keep the ids that are already there.
  setState(({ goneFiles }) => ({
    goneFiles: { ...goneFiles, attachments: { ...goneFiles.attachments, [attachmentId]: true } },
  }));
}

/**
 * Returns a copy of the message without the file, and with a mark for it in
 * `meta.deleted_attachments`. A file that already has a mark leaves the message as it is, so a
 * second call adds no duplicate.
 */
function withoutAttachment(message: Message, attachmentId: string): Message {
  const attachments = message.attachments ?? [];
  // This is -1 if the message no longer lists the file. The mark then gets the kind `file` and
  // position 0.
  const at = attachments.findIndex((attachment) => attachment.id === attachmentId);
  const before = message.meta?.deleted_attachments;
  const gone: { id: string }[] = Array.isArray(before) ? before : [];
  // The live event has already updated the message.
  if (gone.some(({ id }) => id === attachmentId)) return message;
  // The position counts only the files still present. If `f1` and then `f2` are deleted from `[f1,
  // f2]`, both marks get position 0.
  const mark = { id: attachmentId, kind: attachments[at]?.kind ?? 'file', position: Math.max(0, at) };
  return {
    ...message,
    attachments: attachments.filter((attachment) => attachment.id !== attachmentId),
    meta: { ...message.meta, deleted_attachments: [...gone, mark] },
  };
}

// Addresses

export const resolveAssetUrl = (path: string): string => getApi()?.assetUrl(path) ?? path;

/**
 * Within this module, this hides the browser's own `File` type. That is why uploads take a `Blob`
 * and a separate name.
 */
type File = Pick<Attachment, 'name' | 'url'>;

/**
 * For showing or sharing, the address stays as it is. For saving, `/f?v=1` becomes `/f?v=1&dl=1`,
 * and `/f` becomes `/f?dl=1`.
 */
const viewed = ({ url, name }: File): AttachmentRef => ({ url: resolveAssetUrl(url), name });
const downloaded = ({ url, name }: File): AttachmentRef => ({
  url: resolveAssetUrl(`${url}${url.includes('?') ? '&' : '?'}dl=1`),
  name,
});

// Saving and showing

type DownloadResult = 'saved' | 'cancelled' | 'error';

const messageOf = (failure: unknown) => (failure instanceof Error ? failure.message : String(failure));

/**
 * Resolves to a result even if the bridge call fails, so callers need no `catch`.
 */
export async function downloadAttachment(attachment: File): Promise<DownloadResult> {
  const file = downloaded(attachment);
  const bridge = getBridge();
  // In a plain browser, a temporary link starts the download. The page isn't told how it ends, so
  // `saved` only means that it was started.
  if (!bridge?.saveFile) {
    const link = document.createElement('a');
    Object.assign(link, { href: file.url, download: file.name, rel: 'noopener' });
    document.body.append(link);
    link.click();
    link.remove();
    return 'saved';
  }
  try {
    const { saved, error } = await bridge.saveFile(file);
    // `saved` takes precedence over `error`. An answer with neither means that the person
    // cancelled.
    return saved ? 'saved' : error ? 'error' : 'cancelled';
  } catch {
    return 'error';
  }
}

type PreviewResult =
  /** The page has to show the picture itself. */
  | { kind: 'image' }
  | { kind: 'downloaded'; result: DownloadResult }
  | { kind: 'text' | 'markdown'; text: string; truncated: boolean }
  /** The application process has shown the file. */
  | { kind: 'shown' }
  | { kind: 'error'; error?: string };

type PreviewFile = File & Pick<Attachment, 'id' | 'mime'>;

/**
 * Without a platform configuration, the rules for the web apply.
 */
const previewMode = (attachment: PreviewFile) =>
  previewKind(attachment, getPlatformConfig()?.platform ?? 'web');
const previewRequest = (attachment: PreviewFile) => ({
  ...viewed(attachment),
  id: attachment.id,
  mime: attachment.mime ?? null,
});

/**
 * First decides by the preview rules, then lets the application process correct that decision. A
 * picture is returned to the page before the bridge is consulted, so it needs no application
 * process.
 */
export async function openAttachmentPreview(attachment: PreviewFile): Promise<PreviewResult> {
  const mode = previewMode(attachment);
  if (mode === 'image') return { kind: 'image' };
  const download = async (): Promise<PreviewResult> => ({
    kind: 'downloaded',
    result: await downloadAttachment(attachment),
  });
  const bridge = getBridge();
  if (mode === 'download' || !bridge?.previewFile) return download();
  try {
    const answer = await bridge.previewFile(previewRequest(attachment));
    // The process may refuse and name another way: the page shows a picture itself, or the file is
    // downloaded. A refusal without either is an error.
    if (!answer.ok) {
      if (answer.mode === 'image') return { kind: 'image' };
      return answer.mode === 'download' ? download() : { kind: 'error', error: answer.error };
    }
    // Only text and Markdown come back as content for the page. For other modes, such as `pdf`,
    // the process has already shown the file.
    if (answer.mode !== 'text' && answer.mode !== 'markdown') return { kind: 'shown' };
    return { kind: answer.mode, text: answer.text ?? '', truncated: answer.truncated ?? false };
  } catch (failure) {
    return { kind: 'error', error: messageOf(failure) };
  }
}

/**
 * Returns null for each reason not to show a preview: another kind of file, no bridge, a failed
 * call, or an answer in a different mode. Callers can't tell these apart.
 */
export async function loadMarkdownPreview(
  attachment: PreviewFile,
): Promise<{ text: string; truncated: boolean } | null> {
  if (previewMode(attachment) !== 'markdown') return null;
  // If the bridge or its method is absent, the whole chain ends in `undefined` and `catch` isn't
  // reached.
  const answer = await getBridge()
    ?.previewFile?.(previewRequest(attachment))
    .catch(() => null);
  if (!answer?.ok || answer.mode !== 'markdown') return null;
  return { text: answer.text ?? '', truncated: answer.truncated ?? false };
}

export const canRevealAttachment = (): boolean => getBridge()?.revealAttachment !== undefined;

/** Shows the file in the file manager. The application process saves it first if needed. */
export async function revealAttachmentFile(attachment: File): Promise<'shown' | 'error'> {
  // An absent bridge method and a failed call both leave no answer, which counts as an error.
  const answer = await getBridge()
    ?.revealAttachment?.(downloaded(attachment))
    .catch(() => null);
  return answer?.ok ? 'shown' : 'error';
}

export const canShareFile = (): boolean =>
  getBridge()?.shareFile !== undefined && /mac/i.test(`${navigator.platform} ${navigator.userAgent}`);

export async function shareAttachment(attachment: File): Promise<'shared' | 'cancelled' | 'error'> {
  const answer = await getBridge()
    ?.shareFile?.(viewed(attachment))
    .catch(() => null);
  // No answer at all is an error. `cancelled` requires an answer that has neither an error nor
  // `shared`.
  if (!answer || answer.error) return 'error';
  return answer.shared ? 'shared' : 'cancelled';
}

// Files that agents send to this computer

interface SaveOptions {
  /** Whether to ask where to save the file, instead of using the downloads folder. */
  saveAs?: boolean;
  agentId?: string | null;
  agentName?: string | null;
}

/**
 * `path` can be present only with `saved`, and `error` only with `error`.
 */
interface SaveResult {
  result: DownloadResult;
  path?: string;
  error?: string;
}

const DEVICE_KINDS: Record<string, string> = {
  darwin: 'mac',
  win32: 'windows',
  linux: 'linux',
  ios: 'iphone',
  android: 'android',
};

/** Returns the service's name for a platform. */
const deviceKindOf = (platform: string | undefined): string => DEVICE_KINDS[platform ?? ''] ?? 'web';

/**
 * Uses the download manager if there is one, and an ordinary download otherwise. Either way, the
 * service is told about a new save, and the result doesn't wait for that.
 */
export async function saveAttachmentToDevice(
  messageId: string,
  attachment: File,
  { saveAs = false, agentId = null, agentName = null }: SaveOptions = {},
): Promise<SaveResult> {
  const downloads = getBridge()?.downloads;
  if (!downloads) {
    const result = await downloadAttachment(attachment);
    if (result === 'saved') void tellSaved(messageId);
    return { result };
  }
  const request = { ...downloaded(attachment), messageId, agentId, agentName };
  try {
    const answer = await (saveAs ? downloads.saveAs(request) : downloads.save(request));
    if (!answer.saved) {
      return answer.error ? { result: 'error', error: answer.error } : { result: 'cancelled' };
    }
    // A file that was saved before has already been reported, so a repeated save returns its path
    // without a second report.
    if (!answer.already) void tellSaved(messageId);
    return { result: 'saved', ...(answer.path && { path: answer.path }) };
  } catch (failure) {
    return { result: 'error', error: messageOf(failure) };
  }
}

/** Tells the service where an agent's file was saved, for the agent's information. A failure doesn't matter. */
async function tellSaved(messageId: string): Promise<void> {
  const bridge = getBridge();
  // The name is only extra information. If it can't be read, the report is still sent, with
  // `device_name: null`.
  const device = await bridge?.device?.get().catch(() => null);
  await getApi()
    ?.markDeviceFileSaved(messageId, {
      device: bridge?.downloads ? deviceKindOf(getPlatformConfig()?.platform) : 'web',
      device_name: device?.name ?? null,
      via: 'chat',
    })
    .catch(() => {});
}

export const hasDownloadManager = (): boolean => getBridge()?.downloads !== undefined;

export async function lookupDownloads(messageIds: string[]): Promise<Record<string, SavedDownload>> {
  // An empty list needs no call to the application process.
  if (messageIds.length === 0) return {};
  const found = await getBridge()
    ?.downloads?.lookup(messageIds)
    .catch(() => null);
  return found ?? {};
}

export async function revealDownload(messageId: string): Promise<boolean> {
  const answer = await getBridge()
    ?.downloads?.reveal(messageId)
    .catch(() => null);
  return answer?.ok ?? false;
}

/**
 * Without a download manager, the caller gets a function that does nothing, so it can unsubscribe
 * without a check.
 */
export const onDownloadSaved = (callback: (messageId: string) => void): Unsubscribe =>
  getBridge()?.downloads?.onSaved(({ messageId }) => callback(messageId)) ?? (() => {});
