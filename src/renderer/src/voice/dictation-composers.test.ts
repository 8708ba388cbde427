// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { registerDictationComposer } from './dictation-composers';

test('Escape cancels a visible dictation, but not one that the settings cover', () => {
  const root = document.body.appendChild(document.createElement('div'));
  const cancel = vi.fn();
  // `dispatchEvent` returns false once a listener has called `preventDefault`, so `isTaken` tells
  // whether the dictation claimed the key.
  const end = registerDictationComposer({ root: () => root, active: () => true, toggle: vi.fn(), cancel });
  const isTaken = () =>
    !document.body.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }),
    );

  // The root is a child of the body, so it counts as covered while the body is inert.
  document.body.toggleAttribute('inert', true);
  expect(isTaken()).toBe(false);
  expect(cancel).not.toHaveBeenCalled();
  document.body.toggleAttribute('inert', false);
  expect(isTaken()).toBe(true);
  expect(cancel).toHaveBeenCalledOnce();
  // Unregistering the last composer also removes the key listener from the window.
  end();
});
