import type { BrowserWindow, WebPreferences } from 'electron';
import { isPreviewAddress } from './address-rules';
import { keepTo } from './keep-to';
import { grantOnly } from './permissions';

const PREVIEW_DOMAINS = ['preview.zavi-bolm.example', 'preview-dev.zavi-bolm.example'];
const PARTITION = 'persist:previews';

/** The one place that says what an embedded view may show; its navigations are held to the same rule. */
const mayShow = (address: string): boolean => isPreviewAddress(address, PREVIEW_DOMAINS);

/** Embedded views show agents' previews only, with nothing of the application's within their reach. */
export function guardWebviews(window: BrowserWindow): void {
  const page = window.webContents;
  page.on('will-attach-webview', (event, preferences, params) => {
    if (!mayShow(params.src ?? '')) event.preventDefault();
    // The element's own attributes may ask for anything here, so nothing of it stays.
    for (const name of Object.keys(preferences)) delete preferences[name as keyof WebPreferences];
    Object.assign(preferences, {
      nodeIntegration: false,
      nodeIntegrationInSubFrames: false,
      contextIsolation: true,
      sandbox: true,
      webSecurity: true,
      partition: PARTITION,
      zoomFactor: page.getZoomFactor(),
    } satisfies WebPreferences);
    params.partition = PARTITION;
  });
  page.on('did-attach-webview', (_event, view) => {
    keepTo(view, mayShow);
    grantOnly(view.session, []);
  });
}
