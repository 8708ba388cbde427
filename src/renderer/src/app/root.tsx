import { useEffect, useState } from 'react';
import { AuthScreens } from '@/account/auth-screens';
import { EmailVerificationGate } from '@/account/email-verification-gate';
import { InvitationDialog } from '@/account/invitation-dialog';
import { getPendingInvite, loadPendingInvite } from '@/account/pending-invite';
import { useNavHistory } from '@/frame/nav-history';
import { useClientPolicy } from '@/lib/version-policy/policy-store';
import { refreshContextUnread } from '@/store/notifications';
import { openNewAgent, trackPanelClicks } from '@/store/panels';
import { getState, setState, useStore } from '@/store/state';
import { sweepTyping } from '@/store/typing';
import { onOpenSettings } from '@/ui/window-events';
import { BootOverlay } from './boot-overlay';
import { followDeepLink } from './deep-links';
import { followOpenRequest } from './open-requests';
import { UpdateLockScreen } from './update-lock-screen';
import { WorkspaceLayout } from './workspace-layout';

const TYPING_SWEEP_MS = 1000;
const CONTEXT_UNREAD_MS = 60_000;

/** What lies over the whole workspace. */
export type FullView = { kind: 'settings'; section?: string } | { kind: 'channel' } | null;

function usePageTasks(): void {
  useEffect(() => {
    const bridge = window.bolmBridge;
    const typing = setInterval(sweepTyping, TYPING_SWEEP_MS);
    const unread = setInterval(() => void refreshContextUnread(), CONTEXT_UNREAD_MS);
    const endings = [
      trackPanelClicks(),
      bridge?.onOpenChannel((channelId, orgId, place) => followOpenRequest({ channelId, orgId, ...place })),
      bridge?.onDeepLink(followDeepLink),
    ];
    // An invitation may have arrived before a sign-in or a reload.
    const invitation = getPendingInvite();
    if (invitation && !invitation.info && !invitation.loading) void loadPendingInvite();
    return () => {
      clearInterval(typing);
      clearInterval(unread);
      for (const end of endings) end?.();
    };
  }, []);
}

function useFullView() {
  const [view, setView] = useState<FullView>(null);
  const restore = useStore((state) => state.settingsRestore);

  useEffect(() => onOpenSettings((section) => setView({ kind: 'settings', section })), []);

  useEffect(() => {
    if (!restore) return;
    setState({ settingsRestore: null });
    setView((open) => open ?? { kind: 'settings', section: restore });
  }, [restore]);

  useEffect(() => {
    if (view?.kind !== 'settings' && getState().settingsOpen !== null) setState({ settingsOpen: null });
  }, [view]);

  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      if (!(event.metaKey || event.ctrlKey) || getState().phase !== 'ready') return;
      if (event.key === ',') {
        event.preventDefault();
        setView({ kind: 'settings' });
      } else if (event.shiftKey && !event.altKey && event.key.toLowerCase() === 'n') {
        event.preventDefault();
        openNewAgent();
      }
    };
    window.addEventListener('keydown', hear);
    return () => window.removeEventListener('keydown', hear);
  }, []);

  return [view, setView] as const;
}

export function AppRoot() {
  const phase = useStore((state) => state.phase);
  const { verdict } = useClientPolicy();
  const [view, setView] = useFullView();
  usePageTasks();
  useNavHistory();

  if (verdict === 'blocked') return <UpdateLockScreen />;
  if (phase === 'nosession') return <AuthScreens />;
  if (phase === 'unverified') return <EmailVerificationGate />;
  return (
    <>
      {phase === 'ready' && <WorkspaceLayout view={view} setView={setView} />}
      <BootOverlay />
      {phase === 'ready' && <InvitationDialog />}
    </>
  );
}
