import type { MenuAction } from './menu-model';

/** Returns the key for an action that the page handles. For callers without a menu entry, such as the tray. */
export function pageKey(action: MenuAction, mac: boolean): string | undefined {
  switch (action) {
    case 'settings':
      return 'CmdOrCtrl+,';
    case 'new-agent':
      return 'CmdOrCtrl+Shift+N';
    case 'org-switch':
      return mac ? 'Cmd+Ctrl+O' : 'Ctrl+Alt+O';
    case 'search':
      return 'CmdOrCtrl+F';
    case 'jump':
      return 'CmdOrCtrl+K';
    case 'dictate':
      return 'CmdOrCtrl+Shift+D';
    default:
      return undefined;
  }
}
