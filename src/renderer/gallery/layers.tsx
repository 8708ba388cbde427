/*
 * Demonstrates what opens above the page: dialogs, a menu behind a button, a context menu at the
 * pointer, and toasts. `Layers` keeps the open dialog and the context menu position in state and
 * renders each layer only while its value is set, so closing means setting that value back to
 * null. Both menus show the same `Entries`. Toasts need no state here, because `showToast` is
 * called directly from the click handler.
 */
import { Button } from 'bolm-ui/button';
import { ConfirmDialog } from 'bolm-ui/confirm-dialog';
import { Dialog } from 'bolm-ui/dialog';
import { IconButton } from 'bolm-ui/icon-button';
import {
  Menu,
  MenuAt,
  MenuCheckItem,
  MenuChoice,
  MenuItem,
  MenuLabel,
  MenuSeparator,
  MenuSub,
} from 'bolm-ui/menu';
import { TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { say } from './say';
import { Line, Section } from './section';

/**
 * Menu content without its own container, so the button menu and the context menu can each wrap
 * the same entries. Each place it is mounted gets its own state.
 */
function Entries() {
  // Belongs to one mounted copy, so toggling it in the context menu does not affect the button
  // menu. Closing the context menu unmounts its copy, and the next right-click starts again with
  // sound on.
  const [sound, setSound] = useState(true);
  return (
    <>
      <MenuItem icon="edit" shortcut="⌘E">
        {say('Umbenennen', 'Rename')}
      </MenuItem>
      <MenuItem icon="copy">{say('Link kopieren', 'Copy link')}</MenuItem>
      <MenuItem icon="users" disabled sub={say('Nur für Admins', 'Admins only')}>
        {say('Mitglieder', 'Members')}
      </MenuItem>
      <MenuSub icon="bellOff" label={say('Stummschalten', 'Mute')}>
        <MenuItem>{say('Eine Stunde', 'One hour')}</MenuItem>
        <MenuItem>{say('Bis morgen', 'Until tomorrow')}</MenuItem>
      </MenuSub>
      <MenuSeparator />
      <MenuLabel>{say('Anzeige', 'Display')}</MenuLabel>
      <MenuCheckItem on={sound} onSelect={() => setSound(!sound)}>
        {say('Ton bei Nachrichten', 'Sound on messages')}
      </MenuCheckItem>
      <MenuChoice on title={say('Kompakt', 'Compact')} />
      <MenuSeparator />
      <MenuItem icon="trash" tone="danger">
        {say('Channel löschen', 'Delete channel')}
      </MenuItem>
    </>
  );
}

export function Layers() {
  // One value instead of three booleans, so at most one dialog can be open: setting 'confirm'
  // replaces 'dialog'. The `data-show` attributes on the buttons give them names in the DOM that
  // do not depend on the language of their labels.
  const [open, setOpen] = useState<'dialog' | 'confirm' | 'name' | null>(null);
  // Where the context menu opens, or null while it is closed. The check is on the object, not its
  // numbers, so a point of x = 0, y = 0 still opens the menu.
  const [point, setPoint] = useState<{ x: number; y: number } | null>(null);
  // Shared by the close, cancel, confirm and alternative actions of the dialogs. Confirming a
  // deletion here therefore just closes the dialog; nothing is deleted.
  const close = () => setOpen(null);
  return (
    <Section title={say('Ebenen', 'Layers')}>
      <Line name="Dialog, Menu, Toast">
        <Button data-show="dialog" onClick={() => setOpen('dialog')}>
          {say('Dialog', 'Dialog')}
        </Button>
        <Button data-show="confirm" onClick={() => setOpen('confirm')}>
          {say('Rückfrage', 'Confirmation')}
        </Button>
        <Button data-show="name" onClick={() => setOpen('name')}>
          {say('Mit Namen bestätigen', 'Confirm by name')}
        </Button>
        <Menu trigger={<IconButton icon="more" label={say('Mehr zum Channel', 'More for this channel')} />}>
          <Entries />
        </Menu>
        <Button
          data-show="toast"
          onClick={() => {
            // One click raises two toasts in a row, a plain one and an error with a description,
            // so both kinds can be compared.
            showToast({ title: say('Channel angelegt', 'Channel created') });
            showToast({
              tone: 'error',
              title: say('Nicht gespeichert', 'Not saved'),
              description: say(
                'Keine Verbindung. Versuche es gleich noch einmal.',
                'No connection. Try again in a moment.',
              ),
            });
          }}
        >
          Toast
        </Button>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: represents a row with a context menu */}
        <span
          className="gl-drop"
          onContextMenu={(event) => {
            // Stops the browser from opening its own context menu for this right-click.
            event.preventDefault();
            // clientX and clientY are measured from the viewport, not from the document. They are
            // spread into MenuAt as props: a click at 120, 300 passes x={120} and y={300}.
            setPoint({ x: event.clientX, y: event.clientY });
          }}
        >
          {say('Rechtsklick hier', 'Right-click here')}
        </span>
      </Line>
      {point && (
        <MenuAt {...point} label={say('Mehr', 'More')} onClose={() => setPoint(null)}>
          <Entries />
        </MenuAt>
      )}
      {open === 'dialog' && (
        <Dialog
          title={say('Neuer Channel', 'New channel')}
          description={say(
            'Ein Ort für ein Thema, mit Menschen und Agents.',
            'A place for one topic, with people and agents.',
          )}
          onClose={close}
          footer={
            <>
              <Button onClick={close}>{say('Abbrechen', 'Cancel')}</Button>
              <Button variant="primary">{say('Anlegen', 'Create')}</Button>
            </>
          }
        >
          <TextField label="Name" icon="hash" placeholder={say('marketing', 'marketing')} />
        </Dialog>
      )}
      {open === 'confirm' && (
        <ConfirmDialog
          title={say('Nachricht löschen?', 'Delete message?')}
          mark="trash"
          confirm={say('Löschen', 'Delete')}
          onConfirm={close}
          onClose={close}
        >
          {say(
            'Text und Anhänge werden endgültig gelöscht, für alle.',
            'The text and attachments are deleted for good, for everyone.',
          )}
        </ConfirmDialog>
      )}
      {open === 'name' && (
        <ConfirmDialog
          title={say('Organisation löschen?', 'Delete organization?')}
          confirm={say('Endgültig löschen', 'Delete for good')}
          typeName="Nordlicht"
          alt={say('Daten sichern', 'Export first')}
          onAlt={close}
          error={say('Keine Verbindung.', 'No connection.')}
          onConfirm={close}
          onClose={close}
        >
          {say(
            'Alle Channels, Agents und Dateien gehen verloren.',
            'All channels, agents and files will be lost.',
          )}
        </ConfirmDialog>
      )}
    </Section>
  );
}
