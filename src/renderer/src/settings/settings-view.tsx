export const SettingsView = (_: { section: string | null; onClose: () => void }) => null;
