import { translate } from '@/lib/texts/translate';
import { EdgeResizer, type EdgeResizerProps } from './edge-resizer';
import {
  measurePanel,
  measureSidebar,
  measureStationPanel,
  PANEL_WIDTH,
  SIDEBAR_WIDTH,
} from './panel-widths';

/** `panel` is the kind of the open side panel, which leaves less room for the sidebar. */
export const SidebarResizer = ({ panel }: { panel: string | null }) => (
  <EdgeResizer
    className="sidebar-resizer"
    storageKey={SIDEBAR_WIDTH.key}
    cssVar="--sidebar-w"
    edge="right"
    measure={measureSidebar}
    label={translate('panel.resizeSidebar')}
    hint={translate('panel.resizeHint')}
    layoutKey={panel}
  />
);

const RightResizer = (props: Pick<EdgeResizerProps, 'className' | 'measure' | 'layoutKey'>) => (
  <EdgeResizer
    {...props}
    storageKey={PANEL_WIDTH.key}
    cssVar="--panel-w"
    edge="left"
    label={translate('panel.resize')}
    hint={translate('panel.resizeHint')}
  />
);

export const PanelResizer = ({ panel }: { panel: string }) => (
  <RightResizer className="panel-resizer" measure={measurePanel} layoutKey={panel} />
);

/** For the panel on the page of a board matter. It shares its stored width with the side panel. */
export const StationResizer = () => <RightResizer measure={measureStationPanel} />;
