// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { readStored, writeStored } from '@/lib/page-storage';
import { EdgeResizer } from './edge-resizer';

afterEach(() => vi.unstubAllGlobals());

test('the stored width survives a window that is too narrow for it, and a reset deletes it', () => {
  // Runs frame callbacks at once, so the width can be checked right after an event.
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => {
    run();
    return 0;
  });
  writeStored('width', '400');
  // `measure` reads this variable on each call, so the test can change the room without rendering
  // again.
  let room = 420;
  const { container } = render(
    <EdgeResizer
      storageKey="width"
      cssVar="--w"
      edge="left"
      measure={() => ({ min: 200, max: room, def: 264, ratio: 1 })}
      label="Width"
      hint=""
    />,
  );
  const width = () => container.style.getPropertyValue('--w');
  const resizeTo = (next: number) => {
    room = next;
    fireEvent(window, new Event('resize'));
  };
  expect(width()).toBe('400px');
  resizeTo(300);
  expect(width()).toBe('300px');
  resizeTo(420);
  expect(width()).toBe('400px');

  const edge = screen.getByRole('separator');
  // The separator is on the left edge, where ArrowLeft widens and ArrowRight narrows. With Shift
  // the step here is 64, so 400 becomes 336.
  fireEvent.keyDown(edge, { key: 'ArrowRight', shiftKey: true });
  expect([width(), readStored('width')]).toEqual(['336px', '336']);
  // The reset stores null, which removes the entry, and the width falls back to `def`.
  fireEvent.doubleClick(edge);
  expect([width(), readStored('width')]).toEqual(['264px', null]);
});

test('closing a column while it is being dragged ends the resizing', () => {
  // The drag calls this method before it marks the container, so it must exist here.
  HTMLElement.prototype.setPointerCapture = () => {};
  const { container, rerender } = render(
    <EdgeResizer
      storageKey="width"
      cssVar="--w"
      edge="left"
      measure={() => ({ min: 200, max: 420, def: 264, ratio: 1 })}
      label="Panel"
      hint=""
    />,
  );
  fireEvent.pointerDown(screen.getByRole('separator', { name: 'Panel' }), { button: 0, clientX: 100 });
  expect(container.dataset.resizing).toBe('');
  // Unmounts the resizer without a pointerup, so only its cleanup can remove the mark.
  rerender(<p />);
  expect(container.dataset.resizing).toBeUndefined();
});
