/*
 * Reads the macOS permissions for accessibility and screen recording, and turns a missing one into
 * a refusal that tells the person where to grant it. The status is queried anew on each call, so a
 * change in the system settings is noticed as soon as macOS reports it. Other platforms get
 * `unknown` and no refusal.
 */
import type { MacPermissions } from '@shared/bolm-bridge';
import { app, shell, systemPreferences } from 'electron';
import { IS_MAC } from '../platform';
import { Refusal } from '../refusal';

const PANES = 'x-apple.systempreferences:com.apple.preference.security?';

/**
 * Tools that are refused without the accessibility permission. A new tool that needs this
 * permission must be added here, or it gets no such refusal.
 */
const NEEDS_ACCESSIBILITY = [
  'os_mouse_move',
  'os_mouse_click',
  'os_click',
  'os_scroll',
  'os_type',
  'os_keyboard_type',
  'os_keyboard_press',
  'os_scan_elements',
];

export function getMacPermissions(): MacPermissions {
  if (!IS_MAC) return { accessibility: 'unknown', screen: 'unknown' };
  // Passing false only queries the permission; true would also make macOS show its prompt.
  return { accessibility: trusted(false) ? 'granted' : 'denied', screen: screenAccess() };
}

function screenAccess(): MacPermissions['screen'] {
  try {
    return systemPreferences.getMediaAccessStatus('screen');
  } catch {
    // A failed query doesn't block screenshots, because `missingPermissionFor` lets `unknown`
    // pass. A failed accessibility query, in contrast, counts as denied.
    return 'unknown';
  }
}

function trusted(prompt: boolean): boolean {
  try {
    return systemPreferences.isTrustedAccessibilityClient(prompt);
  } catch {
    return false;
  }
}

/** Returns whether the accessibility permission is granted. If it is missing, macOS asks the person for it. */
export const promptAccessibility = (): boolean => IS_MAC && trusted(true);

export const openPrivacySettings = (kind: 'accessibility' | 'screen'): Promise<void> =>
  shell.openExternal(PANES + (kind === 'accessibility' ? 'Privacy_Accessibility' : 'Privacy_ScreenCapture'));

const missing = (right: string, english: string) =>
  new Refusal(
    `Auf dem Mac fehlt die Berechtigung „${right}“ für Zavi Bolm (Systemeinstellungen → Datenschutz & ` +
      `Sicherheit → ${right}). Der Nutzer muss sie in der App unter Einstellungen → Dieser Mac erteilen.`,
    `macOS doesn’t allow ${english} yet.`,
    `Auf dem Mac fehlt die Berechtigung „${right}“ für Zavi Bolm.`,
  );

/** Returns a refusal that names the macOS permission this tool lacks, or null. */
export function missingPermissionFor(tool: string): Refusal | null {
  if (!IS_MAC) return null;
  const { accessibility, screen } = getMacPermissions();
  // In development, a test picture can replace the screenshot. It needs no permission.
  const tested = !app.isPackaged && Boolean(process.env.ZAVI_BOLM_OS_TEST_SCREENSHOT);
  // Any other status, such as `denied` or `not-determined`, leads to the refusal.
  if (tool === 'os_screenshot' && !tested && screen !== 'granted' && screen !== 'unknown')
    return missing('Bildschirmaufnahme', 'screen recording');
  if (NEEDS_ACCESSIBILITY.includes(tool) && accessibility !== 'granted')
    return missing('Bedienungshilfen', 'accessibility');
  return null;
}
