// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { CodeDigitsInput } from './code-digits-input';

test('whoever types a code again gets on also where a digit stays the same', () => {
  render(<CodeDigitsInput />);
  const [first, second] = screen.getAllByRole('textbox');
  fireEvent.change(first!, { target: { value: '12' } });
  first!.focus();
  fireEvent.keyDown(first!, { key: '1' });
  expect(document.activeElement).toBe(second);
});
