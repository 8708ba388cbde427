// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { Dialog } from './dialog';
import { MenuAt, MenuItem } from './menu';

afterEach(cleanup);

/**
 * Selecting the item opens the dialog while the menu closes, so two layers handle the focus in
 * quick succession.
 */
function Row() {
  const [menu, setMenu] = useState(false);
  const [dialog, setDialog] = useState(false);
  return (
    <>
      <button type="button" onContextMenu={() => setMenu(true)}>
        Row
      </button>
      {menu && (
        <MenuAt x={1} y={1} label="Row" onClose={() => setMenu(false)}>
          <MenuItem onSelect={() => setDialog(true)}>Rename</MenuItem>
        </MenuAt>
      )}
      {dialog && <Dialog title="Rename" onClose={() => setDialog(false)} />}
    </>
  );
}

test('a dialog opened from a context menu returns the focus to the element that had it before', async () => {
  render(<Row />);
  const row = screen.getByRole('button', { name: 'Row' });
  // The simulated right click doesn't move the focus, so the row must have it beforehand.
  row.focus();
  fireEvent.contextMenu(row);
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Rename' }));
  fireEvent.keyDown(await screen.findByRole('dialog'), { key: 'Escape' });
  // The menu item that opened the dialog no longer exists by now. The focus must go back past it
  // to the row.
  await waitFor(() => expect(document.activeElement).toBe(row));
});
