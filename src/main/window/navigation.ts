/*
 * Ties the main window's page and its embedded views to the addresses each may show. Both guards
 * only register listeners and handlers, so they have to be called before the page loads or
 * attaches anything. The page and the views each get their own address rule and their own list of
 * permissions.
 */
import type { BrowserWindow } from 'electron';
import { CALL_FRAME, isCallPage } from '../voice/call-page';
import { adoptCallWindow, callWindowOptions } from '../voice/call-window';
import { isPreviewAddress } from './address-rules';
import { keepTo, openInBrowser } from './keep-to';
import { isOwnPage } from './page-address';
import { grantOnly } from './permissions';
import { bolmWebPreferences } from './web-preferences';

const PREVIEW_DOMAINS = ['preview.zavi-bolm.example', 'preview-dev.zavi-bolm.example'];

const isPreviewUrl = (address: string): boolean => isPreviewAddress(address, PREVIEW_DOMAINS);

/** The page may go nowhere but to itself; what it links to opens in the system's browser. */
export function guardNavigation(window: BrowserWindow): void {
  const page = window.webContents;
  keepTo(page, isOwnPage);
  grantOnly(page.session, ['clipboard-sanitized-write']);
  page.setWindowOpenHandler(({ url, frameName, features }) => {
    // The name alone isn't enough, because the page can give any frame that name. The address is
    // compared with the page's address at the time of the request.
    if (frameName === CALL_FRAME && isCallPage(url, page.getURL())) {
      return {
        action: 'allow',
        overrideBrowserWindowOptions: callWindowOptions(features, bolmWebPreferences()),
      };
    }
    openInBrowser(url);
    return { action: 'deny' };
  });
  page.on('did-create-window', (child, { frameName }) => {
    if (frameName === CALL_FRAME) adoptCallWindow(child, window);
  });
}

/** Embedded views show agents' previews only, with nothing of the application's within their reach. */
export function guardWebviews(window: BrowserWindow): void {
  window.webContents.on('will-attach-webview', (event, preferences, params) => {
    // Electron creates the view from this same object, so it has to be changed in place. Whatever
    // the `<webview>` tag asked for is overwritten here.
    delete preferences.preload;
    Object.assign(preferences, {
      nodeIntegration: false,
      nodeIntegrationInSubFrames: false,
      contextIsolation: true,
      sandbox: true,
      webSecurity: true,
      partition: 'persist:previews',
    });
    params.partition = 'persist:previews';
    // Preventing the event stops the view from being created. Later navigation is covered by
    // `keepTo` below.
    if (!isPreviewUrl(params.src ?? '')) event.preventDefault();
  });
  window.webContents.on('did-attach-webview', (_event, view) => {
    keepTo(view, isPreviewUrl);
    grantOnly(view.session, []);
  });
}
