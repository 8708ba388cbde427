export const SearchPalette = (
  _: Record<'onClose' | 'onNewChannel' | 'onNewAgent' | 'onSettings', () => void>,
) => null;
