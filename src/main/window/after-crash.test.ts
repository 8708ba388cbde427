import { EventEmitter } from 'node:events';
import type { BrowserWindow } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { reloadAfterCrash } from './after-crash';

afterEach(() => void vi.useRealTimers());

test('a crashed page is reloaded, but at most once a minute', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  const reload = vi.fn();
  const webContents = Object.assign(new EventEmitter(), { reload });
  reloadAfterCrash({ webContents, isDestroyed: () => false } as unknown as BrowserWindow);
  const crash = () => {
    webContents.emit('render-process-gone', {}, { reason: 'crashed' });
    vi.advanceTimersByTime(5000);
  };
  crash();
  expect(reload).toHaveBeenCalledTimes(1);
  crash();
  expect(reload).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(60_000);
  crash();
  expect(reload).toHaveBeenCalledTimes(2);
});
