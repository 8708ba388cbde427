// @vitest-environment happy-dom
import { act, fireEvent, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ImageTiles } from './chat/image-tiles';
import { Picture, RetryablePicture, retryFailedPictures } from './picture';

// Each row gives a natural size and whether it may be drawn: 8064 × 6048 is 48,771,072 pixels and
// stays under the limit of 50,000,000, while 20,000 × 20,000 is 400,000,000.
test.each([
  ['a photo', 8064, 6048, true],
  ['a small file that declares a giant', 20_000, 20_000, false],
])(
  'a picture appears only once its size is known and allowed: %s',
  (_, naturalWidth, naturalHeight, drawn) => {
    const failed = vi.fn();
    const { container } = render(<Picture src="a.png" alt="" instead="too large" onError={failed} />);
    const image = container.querySelector('img')!;
    expect(image.dataset.known).toBeUndefined();
    // The load handler reads both sizes from the element, so they must be set before the event is
    // fired.
    Object.defineProperties(image, {
      naturalWidth: { value: naturalWidth },
      naturalHeight: { value: naturalHeight },
    });
    fireEvent.load(image);
    expect([container.querySelector('img')?.dataset.known, container.textContent]).toEqual(
      drawn ? ['true', ''] : [undefined, 'too large'],
    );
    expect(failed).toHaveBeenCalledTimes(drawn ? 0 : 1);
  },
);

test('a picture that failed to load has a button to retry', () => {
  const { container, getByRole } = render(<RetryablePicture src="a.png" alt="" />);
  fireEvent.error(container.querySelector('img')!);
  expect(container.querySelector('img')).toBeNull();
  // A retry changes the `key`, which mounts a new picture with the same address and no memory of
  // the failure.
  fireEvent.click(getByRole('button'));
  expect(container.querySelector('img')?.getAttribute('src')).toBe('a.png');
});

test('a tile opens only a loaded picture, but the tile for more pictures always opens them', () => {
  const open = vi.fn();
  const items = ['a', 'b', 'c'].map((id) => ({ id, src: `${id}.png`, alt: id }));
  const { container, getAllByRole } = render(
    <ImageTiles items={items} max={2} openLabel="Open" onOpen={open} />,
  );
  for (const picture of container.querySelectorAll('img')) fireEvent.error(picture);
  for (const tile of getAllByRole('button')) fireEvent.click(tile);
  // With three items and a `max` of 2, the second tile stands for the rest, so it reports index 1
  // although its picture failed.
  expect(open.mock.calls).toEqual([[1]]);

  for (const picture of container.querySelectorAll('img')) fireEvent.error(picture);
  // Failed pictures subscribe to this call. `act` applies their state updates before the images
  // are queried again.
  act(retryFailedPictures);
  for (const picture of container.querySelectorAll('img')) fireEvent.load(picture);
  for (const tile of getAllByRole('button')) fireEvent.click(tile);
  // The first entry is left from the earlier clicks, since the mock isn't reset.
  expect(open.mock.calls).toEqual([[1], [0], [1]]);
});
