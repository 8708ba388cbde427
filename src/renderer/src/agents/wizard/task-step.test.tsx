// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { WIZARD_DEFAULTS } from './draft';
import { TaskStep } from './task-step';
import './texts';

// Unmounts what each test has rendered, so that a later query for radios finds one step only.
afterEach(cleanup);

/**
 * Plays the part of the owner of the draft. Patches are merged over the latest draft, so the
 * stored own text survives a patch that doesn't mention it.
 */
function Step() {
  const [draft, setDraft] = useState({ ...WIZARD_DEFAULTS });
  return <TaskStep name="it" draft={draft} change={(patch) => setDraft((now) => ({ ...now, ...patch }))} />;
}

test('the person’s own task is kept while they select presets', () => {
  setLanguage('en');
  render(<Step />);
  const [first, second] = screen.getAllByRole('radio');
  const own = () => screen.getByRole('radio', { name: /^Own task/ });
  fireEvent.click(first!);
  fireEvent.click(own());
  // Looked up anew each time, because the text area exists only while the own task is selected.
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Own task' });
  expect(field().value).toBe('');
  fireEvent.change(field(), { target: { value: 'Water the plants' } });
  fireEvent.click(first!);
  // By now a preset is selected, so this click must not store the first preset's text as the
  // person's own.
  fireEvent.click(second!);
  fireEvent.click(own());
  expect(field().value).toBe('Water the plants');
});
