// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { Button } from './button';
import { CoachMark } from './coach-mark';
import { ConfirmDialog } from './confirm-dialog';
import { Dialog } from './dialog';
import { Heading } from './heading';
import { setKitLanguage } from './language';
import { Menu, MenuItem } from './menu';
import { Segmented } from './segmented';

afterEach(cleanup);

/**
 * Sends the key to whatever has the focus at that moment, so each call depends on where the
 * previous step left the focus.
 */
const key = (name: string) =>
  act(() => void fireEvent.keyDown(document.activeElement as Element, { key: name }));

/**
 * Two layers to close one after the other: a menu inside a dialog. The dialog is mounted only
 * while `open` is true, so closing it also unmounts the menu's trigger.
 */
function Page() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Settings</Button>
      {open && (
        <Dialog title="Settings" onClose={() => setOpen(false)}>
          <Menu trigger={<Button data-autofocus>More</Button>}>
            <MenuItem>Rename</MenuItem>
          </Menu>
        </Dialog>
      )}
    </>
  );
}

it('closes the top layer first and returns the focus to its opener', async () => {
  render(<Page />);
  const opener = screen.getByText('Settings');
  // `click()` alone doesn't move the focus, so the opener gets it first. Without that, the dialog
  // would have no element to return the focus to.
  act(() => {
    opener.focus();
    opener.click();
  });
  const dialog = screen.getByRole('dialog');
  expect(dialog.dataset.state).toBe('open');
  expect(dialog.className).toContain('bw-dialog');
  expect(document.activeElement?.textContent).toBe('More');

  key('Enter');
  expect(screen.getByRole('menu').className).toContain('bw-popover');
  key('Escape');
  // One Escape may close only the menu. The dialog below must survive it and get the focus back on
  // the menu's trigger.
  expect(screen.queryByRole('menu')).toBeNull();
  expect(screen.queryByRole('dialog')).not.toBeNull();
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('More'));

  key('Escape');
  expect(screen.queryByRole('dialog')).toBeNull();
  await vi.waitFor(() => expect(document.activeElement).toBe(opener));
});

// Nothing is awaited here, unlike in the test above: the focus must be back by the time the next
// key event has been dispatched, even if that event goes to the body.
it('returns the focus before the next key press is handled', () => {
  render(<Page />);
  const opener = screen.getByText('Settings');
  act(() => {
    opener.focus();
    opener.click();
  });
  const more = screen.getByText('More');
  key('Enter');
  // Proves that the menu has taken the focus. Otherwise, the first round of the loop would pass
  // without anything having been returned.
  expect(document.activeElement).not.toBe(more);
  // The first Escape closes the menu and leads to `more`, the second closes the dialog and leads
  // to `opener`.
  for (const below of [more, opener]) {
    key('Escape');
    fireEvent.keyDown(document.body, { key: 'a' });
    expect(document.activeElement).toBe(below);
  }
});

it('focuses nothing after a dialog if nothing had the focus before it', async () => {
  render(<Page />);
  // The opener is clicked without being focused, so the body is the active element when the dialog
  // opens.
  act(() => screen.getByText('Settings').click());
  key('Escape');
  // Lets timers that are already due run first, so that a delayed attempt to focus something would
  // be noticed.
  await new Promise((done) => setTimeout(done));
  expect(document.activeElement).toBe(document.body);
});

it.each([
  ['the marked field', true, 'Value'],
  ['the first field, whatever button is marked', undefined, 'Name'],
])('opens a dialog with the focus in %s', (_, marked, name) => {
  // The Save button is marked in both cases. With `marked` undefined, React leaves the attribute
  // out of the second field, so the button has the only mark and the first field must still win.
  render(
    <Dialog title="New key" onClose={() => {}} footer={<Button data-autofocus>Save</Button>}>
      <input aria-label="Name" />
      <input aria-label="Value" data-autofocus={marked} />
    </Dialog>,
  );
  expect(document.activeElement?.getAttribute('aria-label')).toBe(name);
});

// Removing Amrum leads to the menu button of Sylt, not to the "Send again" button before it.
// Removing Sylt leaves only Föhr, which has no menu, so the row element itself gets the focus,
// although it comes after a heading.
it('focuses the menu of the next row, or the row itself, after a menu item has removed a row', async () => {
  function List() {
    const [rows, setRows] = useState(['Amrum', 'Sylt']);
    return (
      <>
        {rows.map((row) => (
          <div key={row}>
            <Button>Send again</Button>
            <Menu trigger={<Button>{row}</Button>}>
              <MenuItem onSelect={() => setRows((now) => now.filter((each) => each !== row))}>
                Remove
              </MenuItem>
            </Menu>
          </div>
        ))}
        <Heading>Expired</Heading>
        <div title="Föhr">
          <Button>Send again</Button>
        </div>
      </>
    );
  }
  render(<List />);
  act(() => screen.getByText('Amrum').focus());
  // Each round starts from the focus that the previous one left: Enter in the second round opens
  // the menu of Sylt only if the first round ended there.
  for (const next of [() => screen.getByText('Sylt'), () => screen.getByTitle('Föhr')]) {
    key('Enter');
    act(() => screen.getByText('Remove').click());
    await vi.waitFor(() => expect(document.activeElement).toBe(next()));
  }
});

it('confirms only after the name has been typed, and does nothing while it is busy', () => {
  // The label looked up below is English, but the kit starts in German.
  setKitLanguage('en');
  const confirm = vi.fn();
  const close = vi.fn();
  const dialog = (busy: boolean) => (
    <ConfirmDialog
      title="Delete?"
      confirm="Delete"
      typeName="Nordlicht"
      busy={busy}
      onConfirm={confirm}
      onClose={close}
    />
  );
  const { rerender } = render(dialog(false));
  const field = screen.getByLabelText('Type “Nordlicht” to confirm');
  expect(document.activeElement).toBe(field);
  fireEvent.submit(field);
  expect(confirm).not.toHaveBeenCalled();
  // The spaces around the name must not count as a difference.
  fireEvent.change(field, { target: { value: ' Nordlicht ' } });
  fireEvent.submit(field);
  expect(confirm).toHaveBeenCalledOnce();

  // The typed name stays in the field across the rerender, so only `busy` can hold back this
  // submit.
  rerender(dialog(true));
  fireEvent.submit(field);
  key('Escape');
  expect(confirm).toHaveBeenCalledOnce();
  expect(close).not.toHaveBeenCalled();
});

it('accepts a typed name whose letters and spaces are stored differently', () => {
  const confirm = vi.fn();
  // Here, ü is a u followed by a combining mark, and a no-break space precedes the normal one. The
  // value typed below has a single ü character and one space, and must still match.
  const name = 'Bu\u0308ro\u00a0 Nord';
  render(
    <ConfirmDialog title="Delete?" confirm="Delete" typeName={name} onConfirm={confirm} onClose={vi.fn()} />,
  );
  // By default, Testing Library collapses whitespace in the text it finds, which would then differ
  // from the raw `name`.
  const field = screen.getByPlaceholderText(name, { normalizer: (text) => text });
  fireEvent.change(field, { target: { value: 'B\u00fcro Nord' } });
  fireEvent.submit(field);
  expect(confirm).toHaveBeenCalledOnce();
});

it('selects options with the arrow keys and skips disabled ones', () => {
  const change = vi.fn();
  render(
    <Segmented
      label="Range"
      value="a"
      onChange={change}
      options={[
        { value: 'a', label: 'A' },
        { value: 'b', label: 'B', disabled: true },
        { value: 'c', label: 'C' },
      ]}
    />,
  );
  // Only one option is in the Tab order; the arrow keys reach the others.
  const stops = screen.getAllByRole('radio').filter((each) => each.tabIndex === 0);
  expect(stops).toHaveLength(1);
  stops[0]?.focus();
  // From A, the key passes over the disabled B and lands on C. The focus moves there even though
  // `value` stays "a", because `change` is only a mock.
  key('ArrowRight');
  expect(change).toHaveBeenCalledExactlyOnceWith('c');
  expect(document.activeElement?.textContent).toBe('C');
});

it('keeps the focus in the card of a tour, then moves it to the field that tried to take it', () => {
  const labels = { next: 'Next', back: 'Back', skip: 'Skip', done: 'Done', step: '1', dialog: 'Tour' };
  const nothing = () => {};
  const page = (touring: boolean) => (
    <>
      <textarea />
      {touring && (
        <CoachMark
          target={null}
          title=""
          index={0}
          total={2}
          labels={labels}
          onNext={nothing}
          onBack={nothing}
          onSkip={nothing}
        >
          Words
        </CoachMark>
      )}
    </>
  );
  const { rerender } = render(page(true));
  const field = screen.getByRole('textbox');
  // The field asks for the focus while the card is shown. The card keeps it on its button, but the
  // field must get it once the card is gone.
  act(() => field.focus());
  expect(document.activeElement?.textContent).toBe('Next');
  rerender(page(false));
  expect(document.activeElement).toBe(field);
});

it('confirms only once and stays open until the work is done', async () => {
  // Replaced by the promise's `resolve` when `confirm` is called, so the test decides when the
  // work ends.
  let done = () => {};
  const confirm = vi.fn(() => new Promise<void>((resolve) => (done = resolve)));
  const close = vi.fn();
  render(<ConfirmDialog title="Delete?" confirm="Delete" onConfirm={confirm} onClose={close} />);
  const button = screen.getByText('Delete');
  fireEvent.submit(button);
  // The promise is still pending, so neither a second submit nor Escape may have an effect.
  fireEvent.submit(button);
  key('Escape');
  expect(confirm).toHaveBeenCalledOnce();
  expect(close).not.toHaveBeenCalled();
  // The asynchronous `act` lets the updates that follow the promise finish before Escape is
  // pressed again.
  await act(async () => done());
  key('Escape');
  expect(close).toHaveBeenCalledOnce();
});
