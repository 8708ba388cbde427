export function isMacPlatform(): boolean {
  // Written at start-up from what the application process reports; "web" says nothing about the system.
  const platform = document.documentElement.dataset.platform;
  if (platform && platform !== 'web') return platform === 'darwin';
  return /mac/i.test(navigator.platform || navigator.userAgent);
}

/** Shortcuts are written as on macOS ("⌘K") and read "Ctrl+K" elsewhere. */
const platformShortcut = (text: string, mac: boolean): string => (mac ? text : text.replaceAll('⌘', 'Ctrl+'));

export const shortcutLabel = (text: string): string => platformShortcut(text, isMacPlatform());
