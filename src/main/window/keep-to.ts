import { shell, type WebContents } from 'electron';
import { isWebAddress } from './address-rules';

export const openInBrowser = (address: string): void => {
  if (isWebAddress(address)) void shell.openExternal(address).catch(() => {});
};

/** The page stays where it may be and opens no windows; what it links to on the web opens in the browser. */
export function keepTo(page: WebContents, allowed: (address: string) => boolean): void {
  const stop = (event: { preventDefault(): void }, url: string) => {
    if (allowed(url)) return;
    event.preventDefault();
    openInBrowser(url);
  };
  page.on('will-navigate', (event) => stop(event, event.url));
  // A permitted address must not lead elsewhere by way of a redirect.
  page.on('will-redirect', (event) => {
    if (event.isMainFrame) stop(event, event.url);
  });
  page.setWindowOpenHandler(({ url }) => {
    openInBrowser(url);
    return { action: 'deny' };
  });
}
