import { type BrowserWindow, dialog } from 'electron';

/** Returns the path that the person chose, or null if they cancelled. */
export async function askWhereToSave(
  defaultPath: string,
  window: BrowserWindow | null | undefined,
): Promise<string | null> {
  const options = { defaultPath };
  const answer = window ? await dialog.showSaveDialog(window, options) : await dialog.showSaveDialog(options);
  return answer.canceled ? null : answer.filePath || null;
}
