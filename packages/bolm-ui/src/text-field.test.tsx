// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react';
import { Suspense, use } from 'react';
import { afterEach, expect, test } from 'vitest';
import { TextArea } from './text-field';

afterEach(cleanup);

test('a text area still has its text after something next to it has loaded', async () => {
  // Never settles, so the boundary stays suspended until a render stops reading it.
  const never = new Promise<string>(() => {});
  const Beside = ({ waits }: { waits: boolean }) => (waits ? use(never) : 'Loaded');
  const form = (waits: boolean) => (
    <Suspense>
      <TextArea label="Task" defaultValue="Write offers" />
      <Beside waits={waits} />
    </Suspense>
  );
  // Renders the form shown, suspended and shown again. React hides the text area without
  // unmounting it, but detaches and reattaches its ref, so `keepStepsOfUndo` runs twice on the
  // same element.
  const { rerender } = render(form(false));
  rerender(form(true));
  rerender(form(false));
  expect((await screen.findByRole<HTMLTextAreaElement>('textbox')).value).toBe('Write offers');
});
