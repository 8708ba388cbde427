import { constants, type Stats } from 'node:fs';
import { access, type FileHandle, mkdir, open, readdir, stat } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { shell } from 'electron';
import { sameTarget } from '../guards/guard-path';
import { missing, noFile, Refusal } from '../refusal';

const MAX_READ_BYTES = 2 * 1024 * 1024;
const MAX_ENTRIES = 500;

/**
 * Never through a link that took the file's place, and never waiting for the other end of a pipe. Windows has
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
      // First what makes it longer: a full disk refuses that while the old text is still whole.
      await writeAt(file, bytes.subarray(size), size);
      await writeAt(file, bytes.subarray(0, size), 0);
    } catch (error) {
      // Some disks need room also for what only replaces something.
      await file.truncate(size);
      await writeAt(file, before, 0);
      throw error;
    }
    await file.truncate(bytes.length);
    return { path: real, bytes: bytes.length };
  });
}

/** The person can take it out of the trash again. */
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

/** Only regular files: a device or a pipe could give bytes for ever, or take them somewhere else. */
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

/** No more than that, also of a file that grows meanwhile. */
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
