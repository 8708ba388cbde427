import { type ComponentType, useEffect, useState } from 'react';
import { AuthScreens } from '@/account/auth-screens';
import { EmailVerificationGate } from '@/account/email-verification-gate';
import { getPendingInvite, loadPendingInvite } from '@/account/pending-invite';
import { getPendingTemplate, reloadPendingTemplate } from '@/agents/templates/pending-template';
import { useClientPolicy } from '@/app/version-policy/policy-store';
import { afterPicture } from '@/lib/after-picture';
import { refreshBadge } from '@/store/badge';
import { refreshContextUnread } from '@/store/context-unread';
import { useSessionHeld } from '@/store/session-end';
import { useStore } from '@/store/state';
import { sweepTyping } from '@/store/typing';
import { BootOverlay } from './boot-overlay';
import { followDeepLink } from './deep-links';
import { keepFocus } from './keep-focus';
import { followOpenRequest } from './open-requests';
import { flushPreviewLinks } from './preview-links';
import { UpdateLockScreen } from './update-lock-screen';
import './texts';

const TYPING_SWEEP_MS = 1000;
const CONTEXT_UNREAD_MS = 60_000;

function usePageTasks(): void {
  useEffect(() => {
    const bridge = window.bolmBridge;
    const typing = setInterval(sweepTyping, TYPING_SWEEP_MS);
    const unread = setInterval(() => {
      void refreshContextUnread();
      void refreshBadge();
    }, CONTEXT_UNREAD_MS);
    const endings = [
      bridge?.onOpenChannel((channelId, orgId, place) => followOpenRequest({ channelId, orgId, ...place })),
      bridge?.onDeepLink(followDeepLink),
    ];
    // An invitation or an agent may have been asked for before a sign-in or a reload.
    const invitation = getPendingInvite();
    if (invitation && !invitation.info && !invitation.loading) void loadPendingInvite();
    const template = getPendingTemplate();
    if (template && !template.template && !template.loading) void reloadPendingTemplate();
    return () => {
      clearInterval(typing);
      clearInterval(unread);
      for (const end of endings) end?.();
    };
  }, []);
}

let layout: Promise<ComponentType> | null = null;

/** Most of the page's code. */
export function loadWorkspaceLayout(): Promise<ComponentType> {
  layout ??= import('./workspace-layout').then(({ WorkspaceLayout }) => WorkspaceLayout);
  // Another try asks anew.
  layout.catch(() => {
    layout = null;
  });
  return layout;
}

/** The sign-in needs none of it and lets its own first picture go ahead. */
function useWorkspaceLayout(signedOut: boolean): ComponentType | null {
  const [Layout, setLayout] = useState<ComponentType | null>(null);
  useEffect(() => {
    const load = () =>
      void loadWorkspaceLayout().then(
        (loaded) => setLayout(() => loaded),
        (failure) =>
          setLayout(() => {
            throw failure;
          }),
      );
    if (!signedOut) return load();
    return afterPicture(load);
  }, [signedOut]);
  return Layout;
}

export function AppRoot() {
  const phase = useStore((state) => state.phase);
  const { verdict } = useClientPolicy();
  const held = useSessionHeld();
  const Layout = useWorkspaceLayout(phase === 'nosession');
  usePageTasks();
  useEffect(keepFocus, []);
  useEffect(() => flushPreviewLinks(phase), [phase]);

  if (verdict === 'blocked' && !held) return <UpdateLockScreen />;
  if (phase === 'nosession') return <AuthScreens />;
  if (phase === 'unverified' && !held) return <EmailVerificationGate />;
  return (
    <>
      {(phase === 'ready' || held) && Layout && <Layout />}
      <BootOverlay covering={!Layout} />
    </>
  );
}
