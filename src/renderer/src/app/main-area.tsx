import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { useLayoutEffect, useRef } from 'react';
import { ChannelView } from '@/conversation/channel-view';
import { OnboardingCard } from '@/frame/onboarding/onboarding-card';
import { changeOnboarding, useOnboardingState } from '@/frame/onboarding/onboarding-state';
import { translate } from '@/lib/texts/translate';
import { isWriting } from '@/lib/writing';
import { openMainViewId } from '@/store/main-views';
import { useStore } from '@/store/state';
import { NoChannelState, WorkspaceErrorState } from '@/ui/section-states';
import { ChannelSkeleton } from '@/ui/skeletons';
import { mainViews } from './views';

/**
 * Returns whether to show the setup. It opens by itself when there are no agents. If the person is writing at that
 * moment, it stays closed and can be opened from the sidebar.
 */
function useOnboardingHere(): boolean {
  const { key, state, active } = useOnboardingState();
  const opens = active && !state?.paused;
  const open = useRef(false);
  const disturbs = opens && !open.current && isWriting();
  useLayoutEffect(() => {
    open.current = opens && !disturbs;
    if (disturbs && key) changeOnboarding(key, { paused: true });
  }, [opens, disturbs, key]);
  return opens && !disturbs;
}

export function MainArea() {
  const loading = useStore((state) => state.loading);
  const loadError = useStore((state) =>
    !state.loading && state.channels.length === 0 ? state.loadError : null,
  );
  const area = useStore(openMainViewId);
  // React key of the view: search texts, selections and late responses must not remain after a change of context.
  const context = useStore((state) => state.contextOrgId ?? 'personal');
  const channelId = useStore((state) => state.activeChannelId);
  const awaitedAgentId = useStore((state) => state.awaitedAgentId);
  const onboarding = useOnboardingHere();

  if (loadError) return <WorkspaceErrorState error={loadError} />;
  const content = () => {
    if (onboarding) return <OnboardingCard />;
    if (area && !awaitedAgentId) {
      const Area = mainViews[area];
      return <Area key={context} />;
    }
    if (channelId || awaitedAgentId) {
      return <ChannelView channelId={channelId} awaitedAgentId={awaitedAgentId} />;
    }
    return <NoChannelState title={translate('chat.empty')}>{translate('chat.emptyHint')}</NoChannelState>;
  };
  return (
    <LoadingSwitch loading={loading} placeholder={<ChannelSkeleton />}>
      {loading ? null : content()}
    </LoadingSwitch>
  );
}
