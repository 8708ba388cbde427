// @vitest-environment happy-dom
import type { BolmBridge } from '@shared/bolm-bridge';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { setLanguage } from '@/lib/texts/translate';
import { endSession, startSession } from '@/store/session/session';
import { setBridge, setPlatformConfig } from '@/store/state';
import { clientForSession } from '@/store/testing/service';
import { leaveSettings } from '@/ui/leave-settings';
import { TotpSetupDialog } from './totp-setup-dialog';
import '../texts';
import './texts';
import '@/ui/texts';

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

test('a link opens only after the recovery codes are saved and the new session has started', async () => {
  setLanguage('en');
  const client = clientForSession();
  const setSession = vi.fn(async () => {});
  setBridge({ setSession } as unknown as BolmBridge);
  setPlatformConfig({ apiBase: 'https://api.example', token: 'old' } as Parameters<
    typeof setPlatformConfig
  >[0]);
  // Later replaced by the function that answers the enable request, so the test can act while that
  // request is pending.
  let enable = (_: Response) => {};
  vi.stubGlobal('fetch', (url: string) =>
    url.endsWith('/setup')
      ? Promise.resolve(Response.json({ qrSvg: '', account: '', secret: '', secretGrouped: '' }))
      : new Promise((resolve) => {
          enable = resolve;
        }),
  );

  // Plays the parent that unmounts the dialog on close. The unmount runs the guard's cleanup,
  // which passes the link on.
  const close = vi.fn(cleanup);
  await act(async () => void render(<TotpSetupDialog onClose={close} />));
  // Six digits pass the format check, so the click below does send the request.
  fireEvent.change(screen.getByRole('textbox'), { target: { value: '123456' } });
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Turn on' })));
  const go = vi.fn();
  // The request is still pending here, so the guard stores `go` and doesn't call it.
  leaveSettings(go);
  await act(async () => enable(Response.json({ recoveryCodes: ['one', 'two'], token: 'new' })));
  await act(async () => void fireEvent.click(screen.getByRole('button', { name: /saved/ })));
  expect(close).toHaveBeenCalledOnce();
  expect(setSession).toHaveBeenCalledWith({ token: 'new' });
  // The dialog has closed, but the link still waits, because the guard hands it to
  // whenWorkspaceReady and doesn't call it directly.
  expect(go).not.toHaveBeenCalled();

  // Replaces the session by hand, because the mocked setSession does nothing with the new token.
  // Starting the next session is what lets the link through.
  endSession();
  await startSession(client, undefined);
  expect(go).toHaveBeenCalledOnce();
  endSession();
});
