import { PanelFrame, type PanelFrameProps } from 'bolm-ui/panel-frame';
import type { ComponentType, ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import './texts';

type AreaPanel = ComponentType<{ id: string }>;

/** For each area, the component that shows one of its items in the side panel. */
const areaPanelRegistry = new Map<string, AreaPanel>();

export function registerAreaPanel(area: string, component: AreaPanel): void {
  areaPanelRegistry.set(area, component);
}

/** Splits a key such as `modules:mcp:abc` at its first colon, because the id may also contain colons. */
export function parseAreaPanelKey(key: string): { area: string; id: string } {
  const at = key.indexOf(':');
  return at < 0 ? { area: key, id: '' } : { area: key.slice(0, at), id: key.slice(at + 1) };
}

export function AreaPanelHost() {
  const key = useStore((state) => state.areaPanel);
  if (key === null) return null;
  const { area, id } = parseAreaPanelKey(key);
  const Panel = areaPanelRegistry.get(area);
  return Panel ? <Panel key={key} id={id} /> : null;
}

interface AreaDetailPanelProps extends Pick<PanelFrameProps, 'actions' | 'foot' | 'onBack' | 'backLabel'> {
  label: string;
  /** Shown as the panel's title, such as the category of a module. */
  crumb: ReactNode;
  onClose: () => void;
  children: ReactNode;
}

export const AreaDetailPanel = ({ crumb, ...rest }: AreaDetailPanelProps) => (
  <PanelFrame
    {...rest}
    title={crumb}
    closeLabel={translate('ar.close')}
    className="panel ar-panel ar-scope ar-detail"
  />
);
