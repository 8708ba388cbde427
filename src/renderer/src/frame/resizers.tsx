import { translate } from '@/lib/texts/translate';
import { EdgeResizer } from './edge-resizer';
import { measurePanel, measureSidebar, PANEL_WIDTH, SIDEBAR_WIDTH } from './panel-widths';

/** `panel`: the kind of the open side panel, which takes room from the sidebar. */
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

export const PanelResizer = () => (
  <EdgeResizer
    className="panel-resizer"
    storageKey={PANEL_WIDTH.key}
    cssVar="--panel-w"
    edge="left"
    measure={measurePanel}
    label={translate('panel.resize')}
    hint={translate('panel.resizeHint')}
  />
);
