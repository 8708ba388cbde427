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

/**
 * What a program holds so far, when no agent can have hidden anything there: a person has read it, or it has lain there
 * since before this application came. Of any other, one small change could wake what nobody has ever seen.
 */
export async function knownText(path: string): Promise<string | undefined> {
  if (!mayRunLater(path, '')) return undefined;
  const found = await readOwnText(path);
  if (!found) return undefined;
  const came = statSync(app.getPath('userData'), { throwIfNoEntry: false })?.birthtimeMs ?? 0;
  const isOlder = found.changedAt < came;
  return isOlder || file().get('read').includes(markOf(path, found.text)) ? found.text : undefined;
}
