import { Button } from 'bolm-ui/button';
import { EmptyState } from 'bolm-ui/empty-state';
import { PanelFrame } from 'bolm-ui/panel-frame';
import { translate } from '@/lib/texts/translate';
import { openChannel } from '@/store/channels';
import { useStore } from '@/store/state';

/**
 * Stands where this version has no view. Nothing here leads to it, but a link, a notification or the place
 * where the person was last may.
 */
export function LaterArea() {
  const channelId = useStore((state) => state.activeChannelId ?? state.channels[0]?.id);
  return (
    <main className="later">
      <EmptyState
        icon="clock"
        title={translate('later.title')}
        actions={
          channelId && <Button onClick={() => openChannel(channelId)}>{translate('later.back')}</Button>
        }
      >
        {translate('later.text')}
      </EmptyState>
    </main>
  );
}

export const LaterPanel = ({ onClose }: { onClose: () => void }) => (
  <PanelFrame title={translate('later.title')} onClose={onClose}>
    <EmptyState icon="clock" title={translate('later.text')} />
  </PanelFrame>
);
