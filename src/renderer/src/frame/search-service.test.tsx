// @vitest-environment happy-dom
import { fireEvent, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { readFileItem } from '@/lib/readers/files';
import { fileResults } from './search-service';

// Both previews put a `Picture` in the same place, so without its `key` React would keep the
// component and carry the loaded state of `a` over to `b`.
test('the preview of another picture stays hidden until its own size is known', () => {
  const found = ['a', 'b'].map(
    (id) =>
      readFileItem({
        id,
        source: 'attachment',
        name: `${id}.png`,
        kind: 'image',
        created_at: '2026-01-01T00:00:00Z',
        url: `/${id}`,
      })!,
  );
  const [first, second] = fileResults('', found, new Map() as never, new Map() as never);
  const { container, rerender } = render(first!.preview().body);
  const known = () => container.querySelector('img')!.dataset.known;
  // The load event is sent by hand, as the test doesn't depend on a real picture.
  fireEvent.load(container.querySelector('img')!);
  expect(known()).toBe('true');
  rerender(second!.preview().body);
  expect(known()).toBeUndefined();
});
