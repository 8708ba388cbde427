import { app } from 'electron';

/** Starts the application again after it has ended. Used if the person opens it while it is quitting. */
export function startAgain(link: string | null): void {
  // Leaves out `--hidden` and the link that this run was started with.
  const own = process.argv
    .slice(1)
    .filter((argument) => argument !== '--hidden' && !/^[\w-]+:\/\//.test(argument));
  app.relaunch({
    // An AppImage runs from a temporary mount. The variable holds the path of the AppImage file itself.
    execPath: process.env.APPIMAGE || process.execPath,
    args: link ? [...own, link] : own,
  });
}
