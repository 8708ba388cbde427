import type { Attachment, FileRow } from './types';
import type { World } from './world';

interface NewFile {
  channelId: string;
  ownerId: string;
  name: string;
  mime: string;
  bytes: Uint8Array;
}

/** Reads the width and height of a PNG file from its header. */
function pngSize(bytes: Uint8Array) {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  if (bytes.length < 24 || view.getUint32(0) !== 0x89504e47) return {};
  return { width: view.getUint32(16), height: view.getUint32(20) };
}

export function storeFile(world: World, file: NewFile): Attachment {
  const id = world.id('file');
  // The browser loads images without an authorisation header, so the address itself contains a secret.
  const url = `/bolm/attachments/${id}/content?sig=${world.secret()}`;
  const isImage = /^image\/(png|jpeg|gif|webp|avif|bmp)$/.test(file.mime);
  const record: Attachment = {
    id,
    kind: isImage ? 'image' : 'file',
    name: file.name,
    mime: file.mime,
    size: file.bytes.length,
    url,
    display_url: isImage ? url : null,
    thumbnail_url: isImage ? url : null,
    ...pngSize(file.bytes),
  };
  const row: FileRow = {
    record,
    channel_id: file.channelId,
    owner_id: file.ownerId,
    bytes: file.bytes,
    message_id: null,
  };
  world.files.set(id, row);
  return record;
}
