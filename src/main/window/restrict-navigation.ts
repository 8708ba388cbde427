import { shell, type WebContents } from 'electron';
import { isWebAddress } from './address-rules';

export const openInBrowser = (address: string): void => {
  if (isWebAddress(address)) void shell.openExternal(address).catch(() => {});
};

/** Prevents a page from leaving its allowed addresses and opening windows. Other web addresses open in the browser. */
export function restrictNavigation(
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
  // An allowed address could redirect to a forbidden one.
  page.on('will-redirect', (event) => {
    if (event.isMainFrame) stop(event, event.url);
  });
  page.setWindowOpenHandler(({ url }) => {
    leave(url);
    return { action: 'deny' };
  });
}
