// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { Reminder, ReminderBody } from '@/lib/api/reminders';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { ReminderDialog } from './reminder-dialog';

afterEach(cleanup);

test('a reminder whose creation got no answer is not set twice', async () => {
  setLanguage('en');
  const stored: Reminder[] = [];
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
  const save = screen.getByText('Save').closest('button')!;
  fireEvent.click(save);
  await waitFor(() => expect([stored.length, save.disabled]).toEqual([1, false]));
  fireEvent.click(save);
  await waitFor(() => expect(onSaved).toHaveBeenCalledWith(stored));
  expect(createReminder).toHaveBeenCalledOnce();
});
