// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Critter } from './critter';

test('a lazy mascot is drawn only when it scrolls into view', () => {
  let reportVisibility: IntersectionObserverCallback | undefined;
  // The observer in `life.ts` is created once and then kept, so the stub has to be in place before
  // the first mascot is watched.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(callback: IntersectionObserverCallback) {
        reportVisibility = callback;
      }
      observe() {}
      unobserve() {}
    },
  );
  // With reduced motion, only the `lazy` attribute makes the element watch its visibility.
  const view = render(<Critter seed="far" size={24} motion="reduce" lazy />);
  const critter = view.container.querySelector('zavi-critter')!;
  const isDrawn = () => critter.shadowRoot?.querySelector('svg .figure') !== null;
  expect(isDrawn()).toBe(false);
  // The entry needs the real element as its target, because the callback looks up the mascot by
  // it.
  reportVisibility?.([{ target: critter, isIntersecting: true } as never], {} as never);
  expect(isDrawn()).toBe(true);
  vi.unstubAllGlobals();
});

test('a change of state keeps the drawing and the styles that a page added to the shadow root', () => {
  const view = render(<Critter seed="mira" state="idle" size={48} />);
  const root = view.container.querySelector('zavi-critter')?.shadowRoot;
  const style = document.createElement('style');
  root?.append(style);
  const body = root?.querySelector('svg .figure');
  expect(body).toBeTruthy();
  view.rerender(<Critter seed="mira" state="sleeping" size={48} motion="reduce" />);
  expect(root?.querySelector('svg')?.getAttribute('data-pose')).toBe('sleep');
  expect(root?.querySelector('svg')?.hasAttribute('data-move')).toBe(false);
  // Comparing the node itself shows that the content wasn't rebuilt; an equal copy would fail.
  expect(root?.querySelector('svg .figure')).toBe(body);
  expect(root?.contains(style)).toBe(true);
  // A new seed changes the key of the drawing, so here the content has to be replaced.
  view.rerender(<Critter seed="jonas" state="sleeping" size={48} />);
  expect(root?.querySelector('svg .figure')).not.toBe(body);
});
