// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { navigateHistory } from '@/frame/nav-history';
import { watchWriting } from '@/lib/writing';
import { followDeepLink } from './deep-links';
import { followOpenRequest } from './open-requests';
import { useReturnFromPanel } from './place-focus';

afterEach(cleanup);

test('whoever has marked a message, opened a panel and closed it goes on writing', () => {
  document.body.innerHTML = '<p>A sentence</p><div data-tour="composer"><textarea></textarea></div>';
  getSelection()!.selectAllChildren(document.querySelector('p')!);
  renderHook(useReturnFromPanel, { initialProps: true }).rerender(false);
  expect(document.activeElement?.tagName).toBe('TEXTAREA');
});

const press = (key: string) => () =>
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));

test.each([
  ['closed it themselves', press('Escape'), 'TEXTAREA'],
  ['left its field by Tab, and closed it', press('Tab'), 'TEXTAREA'],
  ['went back by a gesture or a menu', () => navigateHistory(-1, 'gesture'), 'TEXTAREA'],
  ['pressed a notification', () => followOpenRequest({ channelId: 'c' }), 'TEXTAREA'],
  ['followed a link', () => followDeepLink('zavi-bolm://channel/c'), 'TEXTAREA'],
  ['was writing when it went away', press('g'), 'BODY'],
])('the next keys of who was in a panel and %s', (_who, act, next) => {
  const end = watchWriting();
  document.body.innerHTML =
    '<div data-tour="composer"><textarea></textarea></div><aside class="panel"><input></aside>';
  const panel = renderHook(useReturnFromPanel, { initialProps: true });
  const field = document.querySelector('input')!;
  field.focus();
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  void act();
  field.blur();
  document.querySelector('aside')!.remove();
  panel.rerender(false);
  expect(document.activeElement?.tagName).toBe(next);
  end();
});
