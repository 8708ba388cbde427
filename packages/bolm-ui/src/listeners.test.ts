import { expect, test, vi } from 'vitest';
import { Listeners } from './listeners';

test('one that fails keeps nothing from the others', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const listeners = new Listeners<[text: string]>('test');
  const heard = vi.fn();
  listeners.subscribe(() => {
    throw new Error('view');
  });
  const end = listeners.subscribe(heard);
  listeners.tell('first');
  end();
  listeners.tell('second');
  expect(heard.mock.calls).toEqual([['first']]);
});
