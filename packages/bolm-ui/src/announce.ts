declare global {
  interface Document {
    /** Missing in TypeScript's DOM types. */
    ariaNotify?(text: string): void;
  }
}

/**
 * Lets screen readers say a text. Not through the element that shows it: Chromium ignores announcements of an element
 * that has just been added.
 */
export function announce(text: string): void {
  if (text) document.ariaNotify?.(text);
}

/**
 * The `ref` of an element with the role `status` that appears together with its text. On Windows, screen readers only
 * read a `status` whose text changes later. On other systems, they also read one that appears.
 */
export function announceStatus(status: HTMLElement | null): void {
  // biome-ignore lint/performance/useDomNodeTextContent: `textContent` joins the words of neighbouring elements
  if (status && document.documentElement.dataset.platform === 'win32') announce(status.innerText);
}
