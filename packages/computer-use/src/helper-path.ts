import { join } from 'node:path';
import { app } from 'electron';

/** Where a native helper program lies; whether it exists is not tested. */
export function helperPath(name: string): string {
  const onWindows = name === 'os-helper';
  const file = onWindows ? `${name}.exe` : name;
  if (app.isPackaged) return join(process.resourcesPath, 'native', file);
  return join(app.getAppPath(), 'native/bin', onWindows ? 'win' : '', file);
}
