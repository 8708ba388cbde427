// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Critter } from './critter';

test('a new state keeps the drawing and whatever a page added to the shadow root', () => {
  const view = render(<Critter seed="mira" state="idle" size={48} />);
  const root = view.container.querySelector('zavi-critter')?.shadowRoot;
  const style = document.createElement('style');
  root?.append(style);
  const body = root?.querySelector('svg .figure');
  expect(body).toBeTruthy();
  view.rerender(<Critter seed="mira" state="sleeping" size={48} motion="reduce" />);
  expect(root?.querySelector('svg')?.getAttribute('data-pose')).toBe('sleep');
  expect(root?.querySelector('svg')?.hasAttribute('data-move')).toBe(false);
  expect(root?.querySelector('svg .figure')).toBe(body);
  expect(root?.contains(style)).toBe(true);
  view.rerender(<Critter seed="jonas" state="sleeping" size={48} />);
  expect(root?.querySelector('svg .figure')).not.toBe(body);
});
