// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Notice } from './notice';

test.each([
  ['win32', 'status', ['Saved']],
  // Screen readers read these themselves.
  ['win32', 'alert', []],
  ['darwin', 'status', []],
] as const)('on %s, a %s that appears is announced as %j', (platform, role, expected) => {
  const heard: string[] = [];
  // Records each announced text.
  document.ariaNotify = (text) => void heard.push(text);
  document.documentElement.dataset.platform = platform;
  const { rerender } = render(<Notice role={role}>Saved</Notice>);
  // Rendering again keeps the same element. If each render announced the text, "Saved" would be
  // heard twice.
  rerender(<Notice role={role}>Saved</Notice>);
  expect(heard).toEqual(expected);
});
