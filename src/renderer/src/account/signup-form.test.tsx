// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { setBridge, setPlatformConfig } from '@/store/state';
import { SignupForm } from './signup-form';

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/**
 * The form gets the address and its setter from the parent, so this wrapper keeps them in real
 * state. With a fixed `email` prop, the change events below would never reach the form.
 */
const Form = () => {
  const [email, setEmail] = useState('');
  return <SignupForm email={email} setEmail={setEmail} go={() => {}} invite={null} />;
};

test('an invalid address is marked if the service refuses the details, until it is corrected', async () => {
  setLanguage('en');
  setBridge({} as BolmBridge);
  setPlatformConfig({ apiBase: 'https://api.example' } as Parameters<typeof setPlatformConfig>[0]);
  // The lookup of the terms version must succeed, or the sign-up would stop there with `legal`.
  // The registration itself then gets 422, which becomes the kind `invalid` and the place
  // `details`.
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/terms') ? Response.json({ currentVersion: 1 }) : Response.json({}, { status: 422 }),
  );
  render(<Form />);
  const email = screen.getByLabelText('Email');
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'Ella' } });
  // This address contains an @, so it passes the form's own check and reaches the service. Only
  // the stricter `isEmailAddress` rejects it afterwards.
  fireEvent.change(email, { target: { value: 'ella@examplecom' } });
  fireEvent.change(screen.getByLabelText('Password'), { target: { value: 'long enough' } });
  for (const consent of screen.getAllByRole('checkbox')) fireEvent.click(consent);
  fireEvent.click(screen.getByRole('button', { name: 'Create account' }));
  await screen.findByText('Please check your details.');
  expect(email.getAttribute('aria-invalid')).toBe('true');
  fireEvent.change(email, { target: { value: 'ella@example.com' } });
  // No second submit is needed, as the form works out the mark anew on each render.
  expect(email.getAttribute('aria-invalid')).toBeNull();
});
