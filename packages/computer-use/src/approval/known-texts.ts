import { createHash } from 'node:crypto';
import { statSync } from 'node:fs';
import { app } from 'electron';
import { z } from 'zod';
import { mayRunLater } from '../guards/runnable';
import { type SettingsFile, surroundings } from '../setup';
import { readOwnText } from '../tools/files';

const MOST = 2000;

const keys = { read: z.array(z.string()).catch([]) };
let opened: SettingsFile<typeof keys> | undefined;
const file = () => {
  opened ??= surroundings().settingsFile('os-read-texts', keys);
  return opened;
};

const markOf = (path: string, text: string): string =>
  createHash('sha256').update(`${path}\0${text}`).digest('base64');

/** A person has read all of this program before an agent wrote it. */
export function rememberText(path: string, text: string): void {
  const mark = markOf(path, text);
  const others = file()
    .get('read')
    .filter((other) => other !== mark);
  file().set('read', [...others, mark].slice(-MOST));
}

export interface KnownText {
  text: string;
  /** An agent wrote it, and a person has read it; else it is their own, and no agent may know it. */
  isRead: boolean;
}

/**
 * What a program holds so far, when no agent can have hidden anything there: a person has read it, or it has lain there
 * since before this application came. Of any other, one small change could wake what nobody has ever seen.
 */
export async function knownText(path: string): Promise<KnownText | undefined> {
  if (!mayRunLater(path, '')) return undefined;
  const found = await readOwnText(path);
  if (!found) return undefined;
  const { text, changedAt } = found;
  const isRead = file().get('read').includes(markOf(path, text));
  const came = statSync(app.getPath('userData'), { throwIfNoEntry: false })?.birthtimeMs ?? 0;
  // Sticks that Windows reads don't say when they were changed.
  const isOlder = changedAt > 0 && changedAt < came;
  return isRead || isOlder ? { text, isRead } : undefined;
}
