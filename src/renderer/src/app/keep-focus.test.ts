// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { watchWriting } from '@/lib/writing';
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

test.each([
  ['in the middle of a word: nowhere', [], 'BODY'],
  ['after Enter: to the composer', ['Enter'], 'TEXTAREA'],
])('the next keys after a field has gone %s', (_, keys, next) => {
  vi.useFakeTimers();
  document.body.innerHTML =
    '<main><form><input></form><div data-tour="composer"><textarea></textarea></div></main>';
  const ends = [keepFocus(), watchWriting()];
  const field = document.querySelector('input')!;
  field.focus();
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  for (const key of keys) field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  field.blur();
  field.remove();
  vi.advanceTimersByTime(2000);
  expect(document.activeElement?.tagName).toBe(next);
  for (const end of ends) end();
  vi.useRealTimers();
});
