// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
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
