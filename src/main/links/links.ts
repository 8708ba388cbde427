import { resolve } from 'node:path';
import { app } from 'electron';
import { DEV_PROFILE } from '../profile';
import { openInMain } from '../window/open-in-main';

const PROTOCOL = 'zavi-bolm';

let pending: string | null = null;

export const linkFromArgv = (argv: readonly string[]): string | null =>
  argv.find((argument) => argument.toLowerCase().startsWith(`${PROTOCOL}://`)) ?? null;

/** Keeps the latest link until the main window has loaded. */
export function keepLink(link: string | null): void {
  pending = link;
}

export function takePendingLink(): string | null {
  const link = pending;
  pending = null;
  return link;
}

export function handleDeepLink(link: string): void {
  void openInMain('bolm:deep-link', link);
}

export function registerScheme(): void {
  // A store package declares the scheme itself; a run from the sources leaves it to the installed application.
  if (process.windowsStore || DEV_PROFILE) return;
  const [, folder] = process.argv;
  if (process.defaultApp && folder) {
    app.setAsDefaultProtocolClient(PROTOCOL, process.execPath, [resolve(folder)]);
  } else {
    app.setAsDefaultProtocolClient(PROTOCOL);
  }
}
