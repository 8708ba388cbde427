// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { NewAgentWizard } from './new-agent-wizard';
import '@/ui/texts';

test('screen readers read each step that Enter opens, because the focus moves to it', () => {
  setLanguage('en');
  // The wizard asks for both runtimes' status when it opens, so both calls need an answer.
  const status = async () => null;
  openWorkspace({ claudeStatus: status, codexStatus: status } as object);
  render(<NewAgentWizard prefill={{ name: 'Greta' }} />);
  const read: EventTarget[] = [];
  // Added after rendering, so the focus on the first step isn't recorded. `focusin` bubbles up to
  // the document, `focus` doesn't.
  document.addEventListener('focusin', ({ target }) => read.push(target!));
  for (const name of [
    /2 of 6 What is it called\?/,
    /3 of 6 What does Greta think with\?/,
    /4 of 6/,
    /5 of 6/,
  ]) {
    fireEvent.keyDown(document.activeElement!, { key: 'Enter' });
    // `splice(0)` empties the list for the next round. The text field isn't in it because its
    // focus waits for a timer.
    expect(read.splice(0)).toEqual([screen.getByRole('region', { name })]);
  }
});
