import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { ChannelView } from '@/conversation/channel-view';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { NoChannelState, WorkspaceErrorState } from '@/ui/section-states';
import { ChannelSkeleton } from '@/ui/skeletons';
import { LaterArea } from './later';

export function MainArea() {
  const loading = useStore((state) => state.loading);
  const loadError = useStore((state) =>
    !state.loading && state.channels.length === 0 ? state.loadError : null,
  );
  const elsewhere = useStore(
    (state) =>
      state.filesOpen || state.threadsOpen || state.boardOpen || state.memoryOpen || state.modulesOpen,
  );
  const channelId = useStore((state) => state.activeChannelId);

  if (loadError) return <WorkspaceErrorState error={loadError} />;
  const area = () => {
    if (elsewhere) return <LaterArea />;
    if (channelId) return <ChannelView key={channelId} channelId={channelId} />;
    return <NoChannelState title={translate('chat.empty')}>{translate('chat.emptyHint')}</NoChannelState>;
  };
  return (
    <LoadingSwitch loading={loading} placeholder={<ChannelSkeleton />}>
      {loading ? null : area()}
    </LoadingSwitch>
  );
}
