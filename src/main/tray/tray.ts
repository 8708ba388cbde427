import { isDeepStrictEqual } from 'node:util';
import { Menu, type MenuItemConstructorOptions, nativeImage, Tray } from 'electron';
import { APP_DISPLAY_NAME } from '../app-name';
import { listen } from '../ipc/door';
import { resourcePath } from '../ipc/page-address';
import { runMenuAction } from '../menus/run-menu-action';
import { getAuthToken } from '../session/session';
import { lang, t } from '../texts/t';
import { getUpdateState, onUpdateState, updatesEnabled } from '../updates/updater';
import { onFirstHidden, revealBolmWindow } from '../window/main-window';
import { openInMain } from '../window/open-in-main';
import { type TrayAgent, type TrayRow, trayAgents, trayModel, trayStatusLine } from './tray-model';

let tray: Tray | undefined;
let agents: TrayAgent[] = [];
let isMenuOpen = false;

export function createTray(platform: string = process.platform): Tray {
  const mac = platform === 'darwin';
  const icon = nativeImage.createFromPath(resourcePath(mac ? 'tray-iconTemplate.png' : 'tray-icon.png'));
  if (mac) icon.setTemplateImage(true);
  const created = new Tray(icon);
  tray = created;
  refresh(platform);
  onFirstHidden(showTrayHint);
  // The next person must not see a list that the page sends after the sign-out.
  listen('bolm:island-agents', (list) => setAgents(getAuthToken() ? trayAgents(list) : [], platform));
  onUpdateState(() => refresh(platform));
  if (!mac) {
    // On macOS, every click opens the menu. Elsewhere, only a right click does, so a left click can open the window.
    created.on('click', () => void revealBolmWindow());
    created.on('double-click', () => void revealBolmWindow());
  }
  return created;
}

/** Removes the agents from the menu after their person has signed out. */
export function clearTrayAgents(): void {
  setAgents([]);
  tray?.closeContextMenu();
}

function setAgents(next: TrayAgent[], platform: string = process.platform): void {
  if (isDeepStrictEqual(next, agents)) return;
  agents = next;
  refresh(platform);
}

function refresh(platform: string): void {
  if (!tray || tray.isDestroyed()) return;
  tray.setToolTip(`${APP_DISPLAY_NAME} · ${trayStatusLine(agents, lang())}`);
  if (isMenuOpen) return;
  const state = getUpdateState();
  const update = updatesEnabled() && state.status === 'ready' ? state.version : undefined;
  const rows = trayModel(agents, { lang: lang(), update });
  const mac = platform === 'darwin';
  const menu = Menu.buildFromTemplate(rows.map((row) => rowTemplate(row, mac)));
  if (mac) followMenu(menu);
  tray.setContextMenu(menu);
}

/** Delays updates of the menu while it is open, because macOS would close an open menu that is replaced. */
function followMenu(menu: Menu): void {
  menu.on('menu-will-show', () => {
    isMenuOpen = true;
  });
  menu.on('menu-will-close', () => {
    isMenuOpen = false;
    // Deferred, because the click on an entry is reported after this event, and would be lost with a replaced menu.
    setImmediate(refresh, 'darwin');
  });
}

function rowTemplate(row: TrayRow, mac: boolean): MenuItemConstructorOptions {
  switch (row.kind) {
    case 'sep':
      return { type: 'separator' };
    case 'status':
      return { label: row.label, enabled: false };
    case 'action':
      return { label: row.label, click: () => runMenuAction(row.action) };
    case 'agent': {
      const { label, sub, agent } = row;
      const click = () => openAgent(agent);
      return mac ? { label, sublabel: sub, click } : { label: `${label} · ${sub}`, click };
    }
  }
}

function openAgent({ channelId, orgId }: TrayAgent): void {
  if (channelId) void openInMain('bolm:open-channel', channelId, orgId);
  else revealBolmWindow();
}

/** Informs the person that closing the window doesn't quit the application. */
function showTrayHint(): void {
  if (!tray) return;
  try {
    tray.displayBalloon({ title: APP_DISPLAY_NAME, content: t('tray.stillRunning'), iconType: 'info' });
  } catch {
    // This system doesn't support balloons.
  }
}
