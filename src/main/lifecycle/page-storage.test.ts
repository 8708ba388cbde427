import { EventEmitter } from 'node:events';
import { app, session } from 'electron';
import { expect, test, vi } from 'vitest';
import { flushPageStorage } from './page-storage';

test('the page’s storage is written to disk when Windows shuts down', () => {
  const flush = vi.spyOn(session.defaultSession, 'flushStorageData');
  flushPageStorage();
  const window = new EventEmitter();
  app.emit('browser-window-created', {}, window);
  window.emit('session-end');
  expect(flush).toHaveBeenCalledOnce();
});
