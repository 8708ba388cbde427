import { join } from 'node:path';
import { app, BrowserWindow } from 'electron';

await app.whenReady();
const window = new BrowserWindow({
  webPreferences: { preload: join(import.meta.dirname, '../bridges/main.cjs') },
});
await window.loadFile(join(import.meta.dirname, '../renderer/index.html'));
