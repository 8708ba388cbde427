export function isMacPlatform(): boolean {
  // Set at start-up to what the application process reports. "web" doesn't reveal the operating system.
  const platform = document.documentElement.dataset.platform;
  if (platform && platform !== 'web') return platform === 'darwin';
  return /mac/i.test(navigator.platform || navigator.userAgent);
}

/** Converts a shortcut, which is written as on macOS ("⌘K"), for the other platforms ("Ctrl+K"). */
const platformShortcut = (text: string, mac: boolean): string => (mac ? text : text.replaceAll('⌘', 'Ctrl+'));

export const shortcutLabel = (text: string): string => platformShortcut(text, isMacPlatform());
