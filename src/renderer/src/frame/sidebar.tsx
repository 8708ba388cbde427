export const Sidebar = (
  _: Record<'onNewAgent' | 'onNewChannel' | 'onSettings' | 'onPalette', () => void>,
) => <nav />;
