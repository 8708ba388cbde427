export const SidebarResizer = (_: { panel: string | null }) => null;
export const PanelResizer = () => null;
