import { EventEmitter } from 'node:events';
import type { BrowserWindow } from 'electron';
import { expect, test, vi } from 'vitest';
import { guardWebviews } from './embedded-views';

test.each([
  ['https://a7.preview.zavi-bolm.example/', 0],
  ['https://evil.example/', 1],
  ['file:///etc/passwd', 1],
])('an embedded view of %s chooses nothing of its own surroundings', (src, refusals) => {
  const webContents = Object.assign(new EventEmitter(), { getZoomFactor: () => 1.25 });
  guardWebviews({ webContents } as unknown as BrowserWindow);
  const preferences = {
    preload: '/tmp/evil.js',
    sandbox: false,
    allowRunningInsecureContent: true,
    enableBlinkFeatures: 'Everything',
    partition: '',
  };
  const preventDefault = vi.fn();
  webContents.emit('will-attach-webview', { preventDefault }, preferences, { src, partition: '' });
  expect(preventDefault).toHaveBeenCalledTimes(refusals);
  expect(preferences).toEqual({
    nodeIntegration: false,
    nodeIntegrationInSubFrames: false,
    contextIsolation: true,
    sandbox: true,
    webSecurity: true,
    partition: 'persist:previews',
    zoomFactor: 1.25,
  });
});
