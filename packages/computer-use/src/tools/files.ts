import { constants, type Stats } from 'node:fs';
import { access, type FileHandle, mkdir, open, readdir, stat } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { shell } from 'electron';
import { sameTarget } from '../guards/guard-path';
import { missing, noFile, Refusal } from '../refusal';

const MAX_READ_BYTES = 2 * 1024 * 1024;
const MAX_ENTRIES = 500;

/**
 * Flags for opening a file: fail if a link has replaced it, and don't wait for the other end of a pipe. Windows has
 * neither flag.
 */
const SAFELY = (constants.O_NOFOLLOW ?? 0) | (constants.O_NONBLOCK ?? 0);

export async function readFile(path: unknown, approvedReal: string) {
  const real = sameTarget(path, approvedReal);
  return withFile(real, constants.O_RDONLY, async (file, { size }) => ({
    path: real,
    content: (await firstBytes(file, MAX_READ_BYTES)).toString(),
    ...(size > MAX_READ_BYTES && { truncated: true }),
  }));
}

export async function writeFile(path: unknown, content: unknown, approvedReal: string) {
  const real = sameTarget(path, approvedReal);
  if (typeof content !== 'string') throw missing('content');
  await mkdir(dirname(real), { recursive: true });
  const bytes = Buffer.from(content);
  return withFile(real, constants.O_RDWR | constants.O_CREAT, async (file, { size }) => {
    const before = await firstBytes(file, Math.min(size, bytes.length));
    try {
      // Start with the part that makes the file longer: if the disk is full, this fails while the old text is intact.
      await writeAt(file, bytes.subarray(size), size);
      await writeAt(file, bytes.subarray(0, size), 0);
    } catch (error) {
      // Some file systems need free space even for overwriting. Restore the old text.
      await file.truncate(size);
      await writeAt(file, before, 0);
      throw error;
    }
    await file.truncate(bytes.length);
    return { path: real, bytes: bytes.length };
  });
}

/** Moves a file to the trash, so that the person can restore it. */
export async function deleteFile(path: unknown, approvedReal: string) {
  const real = sameTarget(path, approvedReal);
  await access(real);
  await shell.trashItem(real);
  return { path: real, trashed: true };
}

export async function listFiles(path: unknown, approvedReal: string) {
  const real = sameTarget(path, approvedReal);
  const found = await readdir(real, { withFileTypes: true });
  const entries = await Promise.all(
    found.slice(0, MAX_ENTRIES).map(async (entry) => {
      const { name } = entry;
      const status = await stat(join(real, name)).catch(() => null);
      if (!status) return { name, type: 'file', size: 0, modified: null };
      const type = entry.isDirectory() ? 'directory' : entry.isSymbolicLink() ? 'symlink' : 'file';
      return { name, type, size: status.size, modified: status.mtime.toISOString() };
    }),
  );
  return {
    path: real,
    entries,
    ...(found.length > MAX_ENTRIES && { truncated: true, total: found.length }),
  };
}

export async function readForUpload(path: unknown, approvedReal: string, maxBytes: number) {
  const real = sameTarget(path, approvedReal);
  return withFile(real, constants.O_RDONLY, async (file, { size }) => {
    if (!size) throw new Refusal(`${real} ist leer.`, `${real} is empty.`);
    const most = Math.round(maxBytes / 1024 / 1024);
    if (size > maxBytes)
      throw new Refusal(`${real} ist größer als ${most} MB.`, `${real} is larger than ${most} MB.`);
    return { path: real, name: basename(real), bytes: await firstBytes(file, size) };
  });
}

/** Opens regular files only: a device or a pipe could deliver data endlessly, or pass it on elsewhere. */
async function withFile<T>(
  real: string,
  flags: number,
  use: (file: FileHandle, status: Stats) => Promise<T>,
): Promise<T> {
  const file = await open(real, flags | SAFELY, 0o644);
  try {
    const status = await file.stat();
    if (status.isDirectory())
      throw new Refusal(
        `${real} ist ein Ordner -- os_list_files benutzen.`,
        `${real} is a folder.`,
        `${real} ist ein Ordner.`,
      );
    if (!status.isFile()) throw noFile(real);
    return await use(file, status);
  } finally {
    await file.close();
  }
}

async function writeAt(file: FileHandle, bytes: Buffer, start: number): Promise<void> {
  for (let done = 0; done < bytes.length; ) {
    const { bytesWritten } = await file.write(bytes, done, bytes.length - done, start + done);
    done += bytesWritten;
  }
}

/** Reads no more than `most` bytes, even if the file grows in the meantime. */
async function firstBytes(file: FileHandle, most: number): Promise<Buffer> {
  const bytes = Buffer.alloc(most);
  let length = 0;
  while (length < most) {
    const { bytesRead } = await file.read(bytes, length, most - length);
    if (!bytesRead) break;
    length += bytesRead;
  }
  return bytes.subarray(0, length);
}
