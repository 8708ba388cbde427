// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { QuestionCard, questionLabels, readQuestion } from './question-card';

afterEach(cleanup);

it('shows the details of an answer on its button', () => {
  const options = [{ id: 'a', label: 'Clean up', detail: 'Deletes the backups too' }];
  // `readQuestion` returns null only without an id, so `!` holds here.
  const question = readQuestion({ id: 'q', question: 'What now?', options })!;
  render(<QuestionCard question={question} labels={questionLabels.en} onAnswer={vi.fn()} />);
  // `getByRole` throws if it finds several buttons. A single-choice question without `allow_other`
  // has no send button, so its one option is the only match.
  expect(screen.getByRole('button').textContent).toContain('Deletes the backups too');
});

it('does not send a ticked option that the agent has removed since', async () => {
  const onAnswer = vi.fn(async () => {});
  // The options have no label, so `readQuestion` uses their ids.
  const card = (...ids: string[]) => {
    const options = ids.map((id) => ({ id }));
    const question = readQuestion({ id: 'q', question: 'Which?', multiple: true, options })!;
    return <QuestionCard question={question} labels={questionLabels.en} onAnswer={onAnswer} />;
  };
  const now = performance.now();
  const { rerender } = render(card('red', 'blue'));
  for (const box of screen.getAllByRole('checkbox')) fireEvent.click(box);
  // Keeps the component mounted, and with it the ticks: the state still holds `red` and `blue`,
  // but `picked` drops `red`, which is no longer an option.
  rerender(card('blue'));
  vi.spyOn(performance, 'now').mockReturnValue(now + 5000);
  fireEvent.click(screen.getByRole('button', { name: 'Answer' }));
  await waitFor(() => expect(onAnswer).toHaveBeenCalledWith({ option_ids: ['blue'] }));
});
