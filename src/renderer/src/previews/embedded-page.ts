/** Electron's `<webview>`: a separate page without any access to this one. */
export interface EmbeddedPage extends HTMLElement {
  getURL: () => string;
  canGoBack: () => boolean;
  canGoForward: () => boolean;
  goBack: () => void;
  goForward: () => void;
  reload: () => void;
  capturePage: () => Promise<Picture>;
}

interface Picture {
  resize: (size: { width: number }) => Picture;
  toJPEG: (quality: number) => Uint8Array<ArrayBuffer>;
}

export interface LoadFailure extends Event {
  errorCode: number;
  errorDescription: string;
  isMainFrame: boolean;
}

/** The error code of a page that navigates elsewhere before it has loaded. This is no failure: the new page loads. */
const ABORTED = -3;
export const isLoadFailure = ({ errorCode, isMainFrame }: LoadFailure): boolean =>
  errorCode !== ABORTED && isMainFrame !== false;

/**
 * Creates an embedded page, whose rights the application process sets. An `unseen` one makes no sound, saves nothing
 * and opens no browser.
 */
export function makeEmbeddedPage(address: string, unseen = false): EmbeddedPage {
  const page = document.createElement('webview') as unknown as EmbeddedPage;
  page.setAttribute('partition', 'persist:previews');
  if (unseen) page.setAttribute('webpreferences', 'disableDialogs=yes');
  page.setAttribute('src', address);
  return page;
}
