import { focusWindow, launchApp } from '../desktop/apps';
import { runCommand } from '../desktop/commands';
import { clickByLabel, scanElements } from '../desktop/elements';
import * as input from '../desktop/input';
import { screenSnapshot, system } from '../desktop/system';
import type { DesktopTools } from '../desktop-tools';
import { readClipboard, writeClipboard } from './clipboard';
import { deleteFile, listFiles, readFile, writeFile } from './files';
import { takeScreenshot } from './screenshot';
import { getSystemInfo } from './system-info';
import { uploadFile } from './upload';

/** Everything that agents can do on this computer. */
export const desktopTools: DesktopTools = {
  screenSnapshot,
  ...input,
  launchApp,
  getWindowList: system.windows,
  focusWindow,
  getFocusedWindow: system.frontWindow,
  scanElements,
  clickByLabel,
  runCommand,
  takeScreenshot,
  readClipboard,
  writeClipboard,
  getSystemInfo,
  listFiles,
  readFile,
  writeFile,
  deleteFile,
  uploadFile,
};
