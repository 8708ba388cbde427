import { EmptyState } from 'bolm-ui/empty-state';
import { PanelFrame } from 'bolm-ui/panel-frame';
import { translate } from '@/lib/texts/translate';

const Words = () => <EmptyState title={translate('later.title')}>{translate('later.text')}</EmptyState>;

/** Stands where an area of the workspace will be once this version of the app brings it. */
export const LaterArea = () => (
  <main className="later">
    <Words />
  </main>
);

export const LaterPanel = ({ title, onClose }: { title: string; onClose: () => void }) => (
  <PanelFrame title={title} onClose={onClose}>
    <Words />
  </PanelFrame>
);
