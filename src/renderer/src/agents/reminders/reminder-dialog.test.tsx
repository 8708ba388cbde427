// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { ToastHost } from 'bolm-ui/toast';
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Reminder, ReminderBody } from '@/lib/api/reminders';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { ReminderDialog } from './reminder-dialog';
import '@/ui/texts';

// Without this, the dialog of the first test would remain in the document and the label queries of
// the second could match twice.
afterEach(cleanup);

test('retrying a creation whose response got lost doesn’t create a second reminder', async () => {
  setLanguage('en');
  const stored: Reminder[] = [];
  // Stores first and throws afterwards, as if the service had done the work but its answer never
  // arrived.
  const createReminder = vi.fn(async (_agent: string, body: ReminderBody) => {
    stored.push({ ...body, id: 'r', created_by: 'user' });
    throw new ApiError(0, '');
  });
  openWorkspace({ createReminder, listReminders: async () => stored });
  const onSaved = vi.fn();
  const nothing = () => {};
  render(
    <ReminderDialog
      agentId="a"
      agentName="Nora"
      reminder={null}
      onClose={nothing}
      onSaved={onSaved}
      onGone={nothing}
    />,
  );
  fireEvent.change(screen.getByLabelText('Note'), { target: { value: 'Call Ben' } });
  // The text may sit in an element inside the button, but `disabled` belongs to the button itself.
  const save = screen.getByText('Save').closest('button')!;
  fireEvent.click(save);
  // The first attempt has to be over before the second click, since the dialog ignores a save
  // while it is busy.
  await waitFor(() => expect([stored.length, save.disabled]).toEqual([1, false]));
  fireEvent.click(save);
  await waitFor(() => expect(onSaved).toHaveBeenCalledWith(stored));
  // The second attempt must have found the reminder through `listReminders` instead of creating it
  // again.
  expect(createReminder).toHaveBeenCalledOnce();
});

test('the edited text of a reminder that has fired in the meantime can be copied', async () => {
  setLanguage('en');
  const updateReminder = async () => Promise.reject(new ApiError(404, ''));
  // The empty list means there is no newer version to conflict with, so the dialog goes on to the
  // update and gets the 404.
  openWorkspace({ updateReminder, listReminders: async () => [] });
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  // One day ahead, because a time in the past would fail validation and keep the save from
  // starting.
  const fire_at = new Date(Date.now() + 86_400_000).toISOString();
  const onGone = vi.fn();
  const nothing = () => {};
  render(
    <>
      <ReminderDialog
        agentId="a"
        agentName="Nora"
        reminder={{ id: 'r', note: 'Call Ben', fire_at, created_by: 'agent' }}
        onClose={nothing}
        onSaved={nothing}
        onGone={onGone}
      />
      <ToastHost />
    </>,
  );
  // The note has to differ from the stored one: only a changed note is part of the patch, and the
  // copy action takes its text from there.
  fireEvent.change(screen.getByLabelText('Note'), { target: { value: 'Call Ben and ask for his address' } });
  fireEvent.click(screen.getByText('Save'));
  fireEvent.click(await screen.findByText('Copy text'));
  expect(onGone).toHaveBeenCalledOnce();
  expect(writeText).toHaveBeenCalledWith('Call Ben and ask for his address');
});
