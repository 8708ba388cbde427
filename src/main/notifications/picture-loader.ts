/** Loads agents' pictures for notifications, and caches them in memory and on disk. */
import { createHash } from 'node:crypto';
import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { allowedAvatarUrl } from '@shared/agent-picture';
import { Lru } from './lru';

/**
 * A notification waits this long at most, while the request may go on for up to
 * `FETCH_TIMEOUT_MS`. That gap is what lets a slow picture reach the cache.
 */
const NOTIFY_IMAGE_WAIT_MS = 1500;
const FETCH_TIMEOUT_MS = 10_000;
const MAX_BYTES = 512 * 1024;
const DISK_MAX_FILES = 200;
const DISK_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;

/** `file` is empty if the picture could not be written to disk. */
export type Picture<Image> = { image: Image; file: string };

type PictureHost<Image> = {
  folder: string;
  fetch: (address: string, options: RequestInit) => Promise<Response>;
  /** Returns null if the bytes are not an image. */
  decode: (bytes: Buffer) => Image | null;
};

/** Resolves to null on any failure or delay: a notification appears without its picture rather than late. */
export type LoadPicture<Image> = (raw: unknown, waitMs?: number) => Promise<Picture<Image> | null>;

export function createPictureLoader<Image>({
  folder,
  fetch,
  decode,
}: PictureHost<Image>): LoadPicture<Image> {
  const memory = new Lru<string, Picture<Image>>(32);
  const running = new Map<string, Promise<Picture<Image> | null>>();

  // The hash turns any address into a name of fixed length without path separators. It covers the
  // query too, so `?v=1` and `?v=2` get separate files.
  const fileOf = (address: string) =>
    join(folder, `${createHash('sha256').update(address).digest('hex').slice(0, 32)}.png`);

  // The age counts from the last write, and reading a file doesn't extend it. A null for an old or
  // undecodable file sends `load` to the network, which then overwrites the file.
  async function fromDisk(address: string): Promise<Picture<Image> | null> {
    const file = fileOf(address);
    const found = await stat(file).catch(() => null);
    if (!found || Date.now() - found.mtimeMs > DISK_MAX_AGE_MS) return null;
    const image = decode(await readFile(file));
    return image && { image, file };
  }

  async function fromNetwork(address: string): Promise<Picture<Image> | null> {
    const response = await fetch(address, {
      signal: AbortSignal.timeout(FETCH_TIMEOUT_MS),
      credentials: 'omit',
      redirect: 'error',
    });
    const type = response.headers.get('content-type') ?? '';
    // A missing header gives `Number(null)`, which is 0, and passes. The size is therefore checked
    // again on the received bytes.
    const announced = Number(response.headers.get('content-length'));
    if (!response.ok || !/^image\/png/i.test(type) || announced > MAX_BYTES) {
      // The body is cancelled so that a refused response isn't downloaded to its end.
      await response.body?.cancel();
      return null;
    }
    const bytes = Buffer.from(await response.arrayBuffer());
    if (!bytes.length || bytes.length > MAX_BYTES) return null;
    const image = decode(bytes);
    if (!image) return null;
    const file = fileOf(address);
    // A failed write costs only the file. The image is still returned, and `load` keeps it in
    // memory.
    try {
      await mkdir(folder, { recursive: true });
      await writeFile(file, bytes);
    } catch {
      return { image, file: '' };
    }
    // Not awaited, so that the picture doesn't wait for the cleaning. The `catch` keeps a failure
    // from becoming an unhandled rejection.
    tidy(folder).catch(() => undefined);
    return { image, file };
  }

  // The returned promise never rejects: a disk error leads on to the network, and a network error
  // becomes null. Null is not stored, so the next call for the address tries again.
  function load(address: string): Promise<Picture<Image> | null> {
    const known = memory.get(address);
    if (known) return Promise.resolve(known);
    const same = running.get(address);
    if (same) return same;
    const loading = fromDisk(address)
      .catch(() => null)
      .then((picture) => picture ?? fromNetwork(address))
      .catch(() => null)
      .then((picture) => {
        if (picture) memory.set(address, picture);
        running.delete(address);
        return picture;
      });
    // The callbacks above run asynchronously, so this entry is set before `running.delete` can
    // remove it.
    running.set(address, loading);
    return loading;
  }

  return async (raw, waitMs = NOTIFY_IMAGE_WAIT_MS) => {
    const address = allowedAvatarUrl(raw);
    if (!address) return null;
    let timer: NodeJS.Timeout | undefined;
    const late = new Promise<null>((resolve) => {
      timer = setTimeout(resolve, waitMs, null);
    });
    // A late picture is still cached for the next notification.
    return Promise.race([load(address), late]).finally(() => clearTimeout(timer));
  };
}

async function tidy(folder: string): Promise<void> {
  const names = (await readdir(folder)).filter((name) => name.endsWith('.png'));
  if (names.length <= DISK_MAX_FILES) return;
  const files = await Promise.all(
    names.map(async (name) => {
      const path = join(folder, name);
      return { path, time: (await stat(path)).mtimeMs };
    }),
  );
  files.sort((a, b) => a.time - b.time);
  // Files are sorted from oldest to newest, so with 203 of them `slice(0, 3)` removes the three
  // oldest.
  for (const { path } of files.slice(0, files.length - DISK_MAX_FILES)) await rm(path, { force: true });
}
