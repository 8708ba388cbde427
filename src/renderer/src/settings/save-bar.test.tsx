// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { useSaveBarSection } from '@/ui/save/save-bar-section';
import { SaveBarOutlet, SaveBarProvider } from './save-bar';
import './texts';

afterEach(cleanup);

function Form() {
  const [text, setText] = useState('');
  useSaveBarSection({
    id: 'form',
    label: 'Form',
    count: text ? 1 : 0,
    save: async () => setText(''),
    discard: () => setText(''),
  });
  return <input value={text} onChange={(event) => setText(event.target.value)} />;
}

test('the focus returns to the edited field after Discard, even if the person clicked beside it before', () => {
  setLanguage('en');
  render(
    <SaveBarProvider>
      <Form />
      <SaveBarOutlet />
    </SaveBarProvider>,
  );
  const field = screen.getByRole('textbox');
  field.focus();
  fireEvent.change(field, { target: { value: 'x' } });
  field.blur();
  const discard = screen.getByRole('button', { name: 'Discard' });
  discard.focus();
  fireEvent.click(discard);
  expect(document.activeElement).toBe(field);
});
