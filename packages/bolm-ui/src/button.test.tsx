// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { Button } from './button';

afterEach(cleanup);

test('the second half of a double click does not repeat work that the first half has finished', async () => {
  // Finishes at once, so the button is no longer loading when the next click comes.
  const save = vi.fn(async () => {});
  function Save() {
    const [busy, setBusy] = useState(false);
    const press = () => {
      setBusy(true);
      void save().then(() => setBusy(false));
    };
    return (
      <Button loading={busy} onClick={press}>
        Save
      </Button>
    );
  }
  render(<Save />);
  // `detail` is the browser's click count. The asynchronous `act` also lets the save and the
  // renders after it finish.
  const click = (detail: number) =>
    act(async () => void fireEvent.click(screen.getByText('Save'), { detail }));
  await click(1);
  await click(2);
  expect(save).toHaveBeenCalledOnce();
  // The browser's click count continues as long as the person clicks steadily.
  await click(3);
  await click(4);
  // Only the click with count 2 was ignored: 1, 3 and 4 have each saved.
  expect(save).toHaveBeenCalledTimes(3);
  await click(1);
  expect(save).toHaveBeenCalledTimes(4);
});
