// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getState, setState } from '@/store/state';
import { Composer } from './composer';

beforeEach(() => setState({ pending: [] }));
afterEach(cleanup);

test('only an Enter of its own sends, and only once', () => {
  render(<Composer channelId="c" threadRootId={null} />);
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'にほん';
  fireEvent.input(field);
  const sent = () => getState().pending.map(({ content }) => content);
  fireEvent.keyDown(field, { key: 'Enter', isComposing: true });
  fireEvent.keyDown(field, { key: 'Enter', keyCode: 229 });
  fireEvent.keyDown(field, { key: 'Enter', shiftKey: true });
  expect(sent()).toEqual([]);
  fireEvent.keyDown(field, { key: 'Enter' });
  fireEvent.keyDown(field, { key: 'Enter' });
  expect([field.value, sent()]).toEqual(['', ['にほん']]);
});

test('a second press on Send stops nobody who has just begun to work', () => {
  vi.useFakeTimers();
  const stop = vi.fn();
  const composer = (ids: string[]) => <Composer channelId="c" threadRootId={null} stop={{ ids, stop }} />;
  const { rerender } = render(composer([]));
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'Hallo';
  fireEvent.input(field);
  const button = document.querySelector('.bw-send')!;
  fireEvent.click(button);
  expect(getState().pending).toHaveLength(1);
  vi.advanceTimersByTime(600);
  rerender(composer(['nora']));
  fireEvent.click(button);
  expect(stop).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  fireEvent.click(button);
  expect(stop).toHaveBeenCalledOnce();
  cleanup();

  // Nobody pressed Send where an agent worked already.
  render(composer(['nora']));
  fireEvent.click(document.querySelector('.bw-send')!);
  expect(stop).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test('a file that failed stays when the text beside it is sent, and keeps nobody from stopping an agent', async () => {
  const stop = vi.fn();
  render(<Composer channelId="c" threadRootId={null} stop={{ ids: ['nora'], stop }} />);
  const tooBig = new File(['x'], 'plan.pdf');
  Object.defineProperty(tooBig, 'size', { value: 20_971_521 });
  fireEvent.change(document.querySelector('input[type=file]')!, { target: { files: [tooBig] } });
  await screen.findByText('plan.pdf');
  const field = screen.getByRole<HTMLTextAreaElement>('textbox');
  field.value = 'Hier ist der Plan';
  fireEvent.input(field);
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(getState().pending).toMatchObject([{ content: 'Hier ist der Plan' }]);
  expect(screen.getByText('plan.pdf')).toBeTruthy();
  expect(document.querySelector('.bw-send')?.getAttribute('aria-label')).toBe('Stoppen');
});
