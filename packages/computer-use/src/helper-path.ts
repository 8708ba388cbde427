import { join } from 'node:path';
import { app } from 'electron';

/** Returns the path of a native helper program, which may not exist. */
export function helperPath(name: string): string {
  const onWindows = name === 'os-helper';
  const file = onWindows ? `${name}.exe` : name;
  if (app.isPackaged) return join(process.resourcesPath, 'native', file);
  const built = process.env.ZAVI_BOLM_HELPERS ?? join(app.getAppPath(), 'native/bin');
  return join(built, onWindows ? 'win' : '', file);
}
