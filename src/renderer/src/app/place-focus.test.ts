// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { watchWriting } from '@/lib/writing';
import { useReturnFromPanel } from './place-focus';

afterEach(cleanup);

test('whoever has marked a message, opened a panel and closed it goes on writing', () => {
  document.body.innerHTML = '<p>A sentence</p><div data-tour="composer"><textarea></textarea></div>';
  getSelection()!.selectAllChildren(document.querySelector('p')!);
  renderHook(useReturnFromPanel, { initialProps: true }).rerender(false);
  expect(document.activeElement?.tagName).toBe('TEXTAREA');
});

test.each([
  ['closed it themselves', ['Escape'], 'TEXTAREA'],
  ['left its field by Tab, and closed it', ['Tab', ' '], 'TEXTAREA'],
  ['was writing when it went away', ['g'], 'BODY'],
])('the next keys of who was in a panel and %s', (_who, keys, next) => {
  const end = watchWriting();
  document.body.innerHTML =
    '<div data-tour="composer"><textarea></textarea></div><aside class="panel"><input></aside>';
  const panel = renderHook(useReturnFromPanel, { initialProps: true });
  const field = document.querySelector('input')!;
  field.focus();
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  for (const key of keys) field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  field.blur();
  document.querySelector('aside')!.remove();
  panel.rerender(false);
  expect(document.activeElement?.tagName).toBe(next);
  end();
});
