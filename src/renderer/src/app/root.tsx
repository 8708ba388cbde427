import { type ComponentType, useEffect, useState } from 'react';
import { AuthScreens } from '@/account/auth-screens';
import { EmailVerificationGate } from '@/account/email-verification-gate';
import { getPendingInvite, loadPendingInvite } from '@/account/pending-invite';
import { getPendingTemplate, reloadPendingTemplate } from '@/agents/templates/pending-template';
import { useClientPolicy } from '@/app/version-policy/policy-store';
import { textsReady } from '@/lib/texts/translate';
import { refreshBadge } from '@/store/badge';
import { refreshContextUnread } from '@/store/context-unread';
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

async function loadWorkspaceLayout() {
  const { WorkspaceLayout } = await import('./workspace-layout');
  await textsReady();
  return WorkspaceLayout;
}

/** Most of the page's code. Asked for as soon as the first picture stands: that one needs none of it. */
function useWorkspaceLayout(): ComponentType | null {
  const [Layout, setLayout] = useState<ComponentType | null>(null);
  useEffect(() => {
    loadWorkspaceLayout().then(
      (layout) => setLayout(() => layout),
      (failure) =>
        setLayout(() => {
          throw failure;
        }),
    );
  }, []);
  return Layout;
}

export function AppRoot() {
  const phase = useStore((state) => state.phase);
  const { verdict } = useClientPolicy();
  const Layout = useWorkspaceLayout();
  usePageTasks();
  useEffect(keepFocus, []);
  useEffect(() => flushPreviewLinks(phase), [phase]);

  if (verdict === 'blocked') return <UpdateLockScreen />;
  if (phase === 'nosession') return <AuthScreens />;
  if (phase === 'unverified') return <EmailVerificationGate />;
  return (
    <>
      {phase === 'ready' && Layout && <Layout />}
      <BootOverlay covering={!Layout} />
    </>
  );
}
