// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { CodeDigitsInput } from './code-digits-input';

test('typing the digit that a box already contains moves on to the next box', () => {
  render(<CodeDigitsInput />);
  const [first, second] = screen.getAllByRole('textbox');
  fireEvent.change(first!, { target: { value: '12' } });
  // Entering '12' has filled two boxes and moved the focus to the third, so the first one needs it
  // back before the key is pressed.
  first!.focus();
  fireEvent.keyDown(first!, { key: '1' });
  expect(document.activeElement).toBe(second);
});
