import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { ChannelView } from '@/conversation/channel-view';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { NoChannelState, WorkspaceErrorState } from '@/ui/section-states';
import { ChannelSkeleton } from '@/ui/skeletons';
import { type AreaId, areaViews } from './areas';
import { LaterArea } from './later';

function openArea(state: AppState): AreaId | null {
  if (state.threadsOpen) return 'threads';
  if (state.boardOpen) return 'board';
  if (state.filesOpen) return 'files';
  if (state.memoryOpen) return 'memory';
  return state.modulesOpen ? 'modules' : null;
}

export function MainArea() {
  const loading = useStore((state) => state.loading);
  const loadError = useStore((state) =>
    !state.loading && state.channels.length === 0 ? state.loadError : null,
  );
  const area = useStore(openArea);
  const channelId = useStore((state) => state.activeChannelId);

  if (loadError) return <WorkspaceErrorState error={loadError} />;
  const content = () => {
    if (area) {
      const Area = areaViews[area] ?? LaterArea;
      return <Area />;
    }
    if (channelId) return <ChannelView key={channelId} channelId={channelId} />;
    return <NoChannelState title={translate('chat.empty')}>{translate('chat.emptyHint')}</NoChannelState>;
  };
  return (
    <LoadingSwitch loading={loading} placeholder={<ChannelSkeleton />}>
      {loading ? null : content()}
    </LoadingSwitch>
  );
}
