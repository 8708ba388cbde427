// @vitest-environment happy-dom

import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { QuestionCard, questionLabels, readQuestion } from './question-card';

it('shows the details of an answer on its button', () => {
  const options = [{ id: 'a', label: 'Clean up', detail: 'Deletes the backups too' }];
  const question = readQuestion({ id: 'q', question: 'What now?', options })!;
  render(<QuestionCard question={question} labels={questionLabels.en} onAnswer={vi.fn()} />);
  expect(screen.getByRole('button').textContent).toContain('Deletes the backups too');
});
