/*
 * Chooses what fills the window from the session's phase, the verdict on the client's version and
 * whether something holds the session. The workspace loads in the background meanwhile, and an
 * overlay covers the wait. On start it also resumes pending requests and sets up the focus
 * handling.
 */
import { type ComponentType, lazy, Suspense, useEffect, useState } from 'react';
import { AuthScreens } from '@/account/auth-screens';
import { getPendingInvite, loadPendingInvite } from '@/account/pending-invite';
import { getPendingTemplate, reloadPendingTemplate } from '@/agents/templates/pending-template';
import { useClientPolicy } from '@/app/version-policy/policy-store';
import { afterPaint } from '@/lib/after-paint';
import { useSessionHeld } from '@/store/session/session-end';
import { useStore } from '@/store/state';
import { BootOverlay } from './boot-overlay';
import { keepFocus } from './keep-focus';
import { loadSessionWork, loadWorkspaceLayout } from './load-session';
import { flushPreviewLinks } from './preview-links';
import { UpdateLockScreen } from './update-lock-screen';
import './texts';

const EmailVerificationGate = lazy(async () => {
  const { importEmailGate } = await loadSessionWork();
  return { default: (await importEmailGate()).EmailVerificationGate };
});

/** Continues with an invitation or agent template that the person opened before a sign-in or a reload. */
function takeUpRequests(): void {
  const invitation = getPendingInvite();
  // Skips an invitation that already has its details or is loading, so nothing is fetched twice.
  if (invitation && !invitation.info && !invitation.loading) void loadPendingInvite();
  const template = getPendingTemplate();
  if (template && !template.template && !template.loading) void reloadPendingTemplate();
}

/** Loads the workspace. If the person has to sign in, this waits until the sign-in is on the screen. */
function useWorkspaceLayout(signedOut: boolean): ComponentType | null {
  const [Layout, setLayout] = useState<ComponentType | null>(null);
  useEffect(() => {
    // React would call a bare component as an updater function, so it is wrapped in another
    // function.
    const load = () =>
      void loadWorkspaceLayout().then(
        (loaded) => setLayout(() => loaded),
        (failure) =>
          setLayout(() => {
            // Thrown while React updates the state, the failure reaches the error boundaries. A
            // rejected promise wouldn't.
            throw failure;
          }),
      );
    if (!signedOut) return load();
    // The returned value becomes the effect's cleanup.
    return afterPaint(load);
  }, [signedOut]);
  return Layout;
}

export function AppRoot() {
  const phase = useStore((state) => state.phase);
  const { verdict } = useClientPolicy();
  const held = useSessionHeld();
  const Layout = useWorkspaceLayout(phase === 'nosession');
  useEffect(takeUpRequests, []);
  useEffect(keepFocus, []);
  useEffect(() => flushPreviewLinks(phase), [phase]);

  // Comes first, so a blocked version can't even sign in.
  if (verdict === 'blocked' && !held) return <UpdateLockScreen />;
  if (phase === 'nosession') return <AuthScreens />;
  if (phase === 'unverified' && !held) {
    return (
      <Suspense>
        <EmailVerificationGate />
      </Suspense>
    );
  }
  // A hold keeps the layout mounted even if the phase is no longer "ready".
  return (
    <>
      {(phase === 'ready' || held) && Layout && <Layout />}
      <BootOverlay covering={!Layout} />
    </>
  );
}
