// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { navigateHistory } from '@/frame/nav-history';
import { watchWriting } from '@/lib/writing';
import { followDeepLink } from './deep-links';
import { followOpenRequest } from './open-requests';
import { useReturnFromPanel } from './place-focus';

afterEach(cleanup);

test('after a panel was closed, the composer gets the focus even if text in a message is selected', () => {
  document.body.innerHTML = '<p>A sentence</p><div data-tour="composer"><textarea></textarea></div>';
  // Leaves a selection outside the composer, which must not keep the focus from moving there.
  getSelection()!.selectAllChildren(document.querySelector('p')!);
  // Going from true to false runs the cleanup of the hook's effect, and that is what moves the
  // focus.
  renderHook(useReturnFromPanel, { initialProps: true }).rerender(false);
  expect(document.activeElement?.tagName).toBe('TEXTAREA');
});

/**
 * Returns a function, so that the active element is looked up when the step runs and the panel's
 * input has the focus.
 */
const press = (key: string) => () =>
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));

// Each step except the last shows that the person has stopped writing. After a mere "g", the next
// letters would land in the composer, so the focus stays on the body.
test.each([
  ['the composer if the person pressed Escape', press('Escape'), 'TEXTAREA'],
  ['the composer if the person left the field by Tab', press('Tab'), 'TEXTAREA'],
  ['the composer if the person went back', () => navigateHistory(-1, 'gesture'), 'TEXTAREA'],
  [
    'the composer if the person clicked a notification',
    () => followOpenRequest({ channelId: 'c' }),
    'TEXTAREA',
  ],
  ['the composer if the person opened a link', () => followDeepLink('zavi-bolm://channel/c'), 'TEXTAREA'],
  ['nothing if the person was in the middle of a word', press('g'), 'BODY'],
])('after a panel with the focus has closed, the focus is on %s', (_name, act, next) => {
  // Must begin before the input event below, which makes the panel's input the field last edited.
  const end = watchWriting();
  document.body.innerHTML =
    '<div data-tour="composer"><textarea></textarea></div><aside class="panel"><input></aside>';
  const panel = renderHook(useReturnFromPanel, { initialProps: true });
  const field = document.querySelector('input')!;
  field.focus();
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  void act();
  field.blur();
  // The field has to be out of the document before the hook's cleanup runs, because only a removed
  // field counts as cut off.
  document.querySelector('aside')!.remove();
  panel.rerender(false);
  expect(document.activeElement?.tagName).toBe(next);
  // Ends the watch, so that it doesn't carry over into the next case.
  end();
});
