/** The host's `<webview>`: a page of its own, without any access to this one. */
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

/** A page that leaves before it has loaded reports this, and goes on loading. */
const ABORTED = -3;
export const isLoadFailure = ({ errorCode, isMainFrame }: LoadFailure): boolean =>
  errorCode !== ABORTED && isMainFrame !== false;

/** The application process decides what it may do; see there for what `unseen` takes away. */
export function makeEmbeddedPage(address: string, unseen = false): EmbeddedPage {
  const page = document.createElement('webview') as unknown as EmbeddedPage;
  page.setAttribute('partition', 'persist:previews');
  if (unseen) page.setAttribute('webpreferences', 'disableDialogs=yes');
  page.setAttribute('src', address);
  return page;
}
