// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { keepFocus } from './keep-focus';

test('a closed dialog may give the focus back late, but whatever it does, someone has it', () => {
  vi.useFakeTimers();
  document.body.innerHTML =
    '<nav class="sidebar"><a href="#" aria-current="page"></a></nav><div role="dialog"><button></button></div>';
  const end = keepFocus();
  const button = document.querySelector('button')!;
  button.focus();
  button.blur();
  document.querySelector('[role=dialog]')!.remove();
  vi.advanceTimersByTime(300);
  expect(document.activeElement).toBe(document.body);
  vi.advanceTimersByTime(1000);
  expect(document.activeElement).toBe(document.querySelector('a'));
  end();
  vi.useRealTimers();
});
