import { app } from 'electron';

/** Wanted again while it is ending, the application can't stay: its next run starts when this one has ended. */
export function startAgain(link: string | null): void {
  // Without the link that this run was started with.
  const own = process.argv
    .slice(1)
    .filter((argument) => argument !== '--hidden' && !/^[\w-]+:\/\//.test(argument));
  app.relaunch({
    // An AppImage runs from a place that is gone after the run.
    execPath: process.env.APPIMAGE || process.execPath,
    args: link ? [...own, link] : own,
  });
}
