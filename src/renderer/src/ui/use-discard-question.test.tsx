// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { guardUnsaved } from './unsaved';
import { useDiscardQuestion } from './use-discard-question';

afterEach(cleanup);

const Form = ({ saving }: { saving: boolean }) => useDiscardQuestion(true, saving).question;
const question = () => screen.queryByText('Änderungen verwerfen?');

test('who wants to leave while a form is saved goes once it is, and is asked when it failed', async () => {
  const leave = vi.fn();
  const form = render(<Form saving />);
  guardUnsaved(leave);
  form.rerender(<Form saving />);
  expect([question(), leave.mock.calls.length]).toEqual([null, 0]);
  form.unmount();
  expect(leave).toHaveBeenCalledOnce();

  const failing = render(<Form saving />);
  guardUnsaved(leave);
  failing.rerender(<Form saving={false} />);
  expect(question()).not.toBeNull();
  expect(leave).toHaveBeenCalledOnce();
  fireEvent.click(screen.getByRole('button', { name: 'Verwerfen' }));
  expect(leave).toHaveBeenCalledTimes(2);
});
