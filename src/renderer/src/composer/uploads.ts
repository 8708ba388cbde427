import { isStatusPhrase } from 'bolm-ui/errors';
import { formatBytes } from 'bolm-ui/format';
import { Listeners } from 'bolm-ui/listeners';
import { tileSource } from '@/attachments/picture-source';
import { ABORTED, ApiError, NO_RESPONSE } from '@/lib/api/api-error';
import type { Attachment } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import {
  deleteUpload,
  imageHintShown,
  MAX_ATTACHMENT_BYTES,
  MAX_ATTACHMENTS,
  markImageHintShown,
  startUpload,
} from '@/store/sending/attachments';
import { errorInfo } from '@/ui/errors';
import { uploadName } from './file-names';
import { releasePreviews } from './local-previews';

/** A file that is being attached to the next message. */
export interface UploadDraft {
  key: string;
  name: string;
  size: number;
  kind: 'image' | 'file';
  /** The URL of the local picture. */
  preview?: string;
  state: 'uploading' | 'done' | 'error';
  /** From 0 to 1. */
  progress: number;
  error?: string;
  abort?: () => void;
  att?: Attachment;
}

export interface UploadsState {
  drafts: readonly UploadDraft[];
  /** An error about the files that were added last, such as too many of them. */
  error: string | null;
  imageHint: boolean;
  /** Whether the person tried to send the message before all files were uploaded. */
  hurried: boolean;
}

export const hasAny = (drafts: readonly UploadDraft[], wanted: UploadDraft['state']) =>
  drafts.some(({ state }) => state === wanted);

const EMPTY: UploadsState = { drafts: [], error: null, imageHint: false, hurried: false };
const PICTURES = /^image\/(png|jpeg|gif|webp)$/;

const maxSize = () => formatBytes(MAX_ATTACHMENT_BYTES, currentLang());
export const tooManyText = () => translate('attach.tooMany', { n: MAX_ATTACHMENTS });
export const tooBigNamedText = (name: string) => translate('attach.tooBigNamed', { name, max: maxSize() });

function uploadErrorText(failure: unknown): string {
  if (!(failure instanceof ApiError)) return translate('attach.failed');
  if (failure.status === 413) return translate('attach.tooBig', { max: maxSize() });
  if (failure.status === 415) return translate('attach.type');
  if (failure.status === NO_RESPONSE) return translate('attach.offline');
  const { text, detail } = errorInfo(failure, currentLang());
  // Here, the service gives a reason that people understand. Its other responses may contain technical words.
  const explained = [403, 507].includes(failure.status) && !isStatusPhrase(detail);
  return (explained && detail) || text;
}

/** Returns whether a file can be read. Only that distinguishes it from a folder. */
const isReadable = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );

const newKey = (i: number) => `d-${Date.now()}-${i}-${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`;

/**
 * The files for the next message in one place. Changes take effect immediately, not with the next render: if the person
 * leaves right after sending, the files that were just sent must not be deleted.
 */
export class Uploads {
  private state = EMPTY;
  private readonly listeners = new Listeners('upload');
  /** Files of the latest batch that exceeded the maximum number of attachments. */
  private leftOut: readonly File[] = [];

  constructor(private readonly channelId: string) {}

  readonly snapshot = (): UploadsState => this.state;

  readonly subscribe = this.listeners.subscribe;

  private set(patch: Partial<UploadsState>): void {
    this.state = { ...this.state, ...patch };
    this.listeners.notify();
  }

  private change(key: string, patch: Partial<UploadDraft>): void {
    this.set({
      drafts: this.state.drafts.map((draft) => (draft.key === key ? { ...draft, ...patch } : draft)),
    });
  }

  private has(key: string): boolean {
    return this.state.drafts.some((draft) => draft.key === key);
  }

  setError(error: string | null): void {
    this.set({ error });
  }

  add(files: readonly File[]): void {
    if (files.length === 0) return;
    const free = MAX_ATTACHMENTS - this.state.drafts.filter(({ state }) => state !== 'error').length;
    this.leftOut = files.slice(free);
    const taken = files.slice(0, free).map((file, i) => ({ file, draft: this.draftOf(file, i) }));
    this.makeRoomFor(taken.map(({ draft }) => draft.name));
    this.set({
      drafts: [...this.state.drafts, ...taken.map(({ draft }) => draft)],
      error: this.leftOut.length > 0 ? tooManyText() : null,
      hurried: false,
    });
    for (const { file, draft } of taken) if (draft.state === 'uploading') void this.upload(file, draft);
  }

  /** Removes failed files when they are added again, or when there would be too many files with the new ones. */
  private makeRoomFor(names: readonly string[]): void {
    for (const { key, state, name } of this.state.drafts) {
      const isFull = this.state.drafts.length + names.length > MAX_ATTACHMENTS;
      if (state === 'error' && (isFull || names.includes(name))) this.remove(key);
    }
  }

  private draftOf(file: File, i: number): UploadDraft {
    const picture = PICTURES.test(file.type);
    const tooBig = file.size > MAX_ATTACHMENT_BYTES;
    return {
      key: newKey(i),
      name: uploadName(file),
      size: file.size,
      kind: picture ? 'image' : 'file',
      ...(picture && { preview: URL.createObjectURL(file) }),
      progress: 0,
      ...(tooBig
        ? { state: 'error', error: translate('attach.tooBig', { max: maxSize() }) }
        : { state: 'uploading' }),
    };
  }

  private async upload(file: File, { key, name }: UploadDraft): Promise<void> {
    try {
      const { promise, abort } = startUpload(this.channelId, file, name, (progress) => {
        if (this.has(key)) this.change(key, { progress });
      });
      this.change(key, { abort });
      const att = await promise;
      if (!att) throw new Error('The service answered an upload with nothing');
      if (!this.has(key)) return void deleteUpload(att.id);
      this.change(key, { state: 'done', progress: 1, att });
      if (att.kind === 'image') this.fetchAhead(att);
      if (att.kind === 'image' && att.pseudonymization && !imageHintShown()) {
        markImageHintShown();
        this.set({ imageHint: true });
      }
    } catch (failure) {
      if (failure instanceof ApiError && failure.status === ABORTED) return;
      const isFolder = !(await isReadable(file));
      if (!this.has(key)) return;
      if (!isFolder) return this.change(key, { state: 'error', error: uploadErrorText(failure) });
      this.remove(key);
      this.add(this.leftOut);
      this.setError(this.state.error ?? translate('attach.folder'));
    }
  }

  /** Loads the service's picture early, so that the sent message shows it without a delay after the local one. */
  private fetchAhead(picture: Attachment): void {
    const pictures = this.state.drafts.filter(({ kind }) => kind === 'image');
    new Image().src = tileSource(picture, pictures.length === 1);
  }

  remove(key: string): void {
    const draft = this.state.drafts.find((each) => each.key === key);
    if (!draft) return;
    this.set({ drafts: this.state.drafts.filter((each) => each !== draft), error: null });
    this.drop(draft);
  }

  private drop({ abort, state, att, preview }: UploadDraft): void {
    if (state === 'uploading') abort?.();
    if (att) void deleteUpload(att.id);
    if (preview) URL.revokeObjectURL(preview);
  }

  /** Shows that a message the person has tried to send is waiting for its files. */
  hurry(): void {
    this.set({ hurried: true });
  }

  /** Removes and returns the uploaded files, for a message. Failed ones stay until the person removes them. */
  take(): Attachment[] {
    const failed = this.state.drafts.filter(({ state }) => state === 'error');
    const taken = this.state.drafts.filter((draft) => !failed.includes(draft));
    this.set({ ...EMPTY, drafts: failed });
    releasePreviews(taken.flatMap(({ preview }) => preview ?? []));
    return taken.flatMap(({ att, preview }) => (att ? [{ ...att, preview_url: preview }] : []));
  }

  /** Clears errors and hints when the person leaves the place, since they have read them. The files stay. */
  readonly clearNotes = (): void => this.set({ error: null, imageHint: false, hurried: false });
}
