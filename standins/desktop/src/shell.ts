import { spawn } from 'node:child_process';
import { mkdirSync, renameSync, statSync } from 'node:fs';
import { basename, join } from 'node:path';
import { paths } from './paths';
import { machine } from './settings';

/** Addresses, files and folders that the application has opened in other programs, oldest first. */
export const opened: { how: 'external' | 'path' | 'folder'; target: string }[] = [];

/** Records what the application opens. With a display, also opens it, because a person may be using the application. */
function handOver(how: (typeof opened)[number]['how'], target: string): void {
  opened.push({ how, target });
  if (machine.display !== 'window') return;
  const [program, ...args] = {
    darwin: how === 'folder' ? ['open', '-R', target] : ['open', target],
    win32:
      how === 'folder'
        ? ['explorer', `/select,${target}`]
        : ['rundll32', 'url.dll,FileProtocolHandler', target],
  }[process.platform as string] ?? ['xdg-open', target];
  spawn(program as string, args, { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

export const shell = {
  openExternal: async (url: string, _options?: object) => handOver('external', new URL(url).href),
  openPath: async (path: string) => {
    if (!statSync(path, { throwIfNoEntry: false })) return 'Failed to open path';
    handOver('path', path);
    return '';
  },
  showItemInFolder: (path: string) => handOver('folder', path),
  trashItem: async (path: string) => {
    const trash = join(paths.get('home'), '.local', 'share', 'Trash', 'files');
    mkdirSync(trash, { recursive: true });
    renameSync(path, join(trash, `${Date.now()}-${basename(path)}`));
  },
  beep: () => {},
};
