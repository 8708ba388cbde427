import { shell, type WebContents } from 'electron';
import { isWebAddress } from './address-rules';

export const openInBrowser = (address: string): void => {
  if (isWebAddress(address)) void shell.openExternal(address).catch(() => {});
};

/** The page stays where it may be and opens no windows; what it links to on the web opens in the browser. */
export function keepTo(
  page: WebContents,
  allowed: (address: string) => boolean,
  leave: (address: string) => void = openInBrowser,
): void {
  const stop = (event: { preventDefault(): void }, url: string) => {
    if (allowed(url)) return;
    event.preventDefault();
    leave(url);
  };
  page.on('will-navigate', (event) => stop(event, event.url));
  // A permitted address must not lead elsewhere by way of a redirect.
  page.on('will-redirect', (event) => {
    if (event.isMainFrame) stop(event, event.url);
  });
  page.setWindowOpenHandler(({ url }) => {
    leave(url);
    return { action: 'deny' };
  });
}
