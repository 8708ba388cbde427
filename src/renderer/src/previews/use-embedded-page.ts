/*
 * Creates an embedded page for an address, puts it into the given element and mirrors its events
 * into React state. Each event changes only the facts it knows about. When the address object
 * changes or the component unmounts, the page is removed and the facts start afresh.
 */
import { type RefObject, useEffect, useState } from 'react';
import { type EmbeddedPage, isLoadFailure, type LoadFailure, makeEmbeddedPage } from './embedded-page';

interface PageFacts {
  back: boolean;
  fwd: boolean;
  at: string;
  loading: boolean;
  /** The reason why the page could not be loaded. */
  failed: string | null;
  favicon: string | null;
  title: string;
}

/**
 * Serves as the first state and as the reset between pages.
 */
const NOTHING: PageFacts = {
  back: false,
  fwd: false,
  at: '',
  loading: false,
  failed: null,
  favicon: null,
  title: '',
};

/** Shows an address inside `place`, and returns the page with its current state. */
export function useEmbeddedPage(place: RefObject<HTMLElement | null>, opened: { url: string } | null) {
  const [page, setPage] = useState<EmbeddedPage | null>(null);
  const [facts, setFacts] = useState(NOTHING);

  useEffect(() => {
    // The effect compares `opened` by identity, so a new object with the same `url` also builds a
    // new page.
    if (!opened || !place.current) return;
    const view = makeEmbeddedPage(opened.url);
    const update = (change: Partial<PageFacts>) => setFacts((last) => ({ ...last, ...change }));
    const readNavigation = () => {
      try {
        update({ back: view.canGoBack(), fwd: view.canGoForward(), at: view.getURL() });
      } catch {
        // The page is not ready yet or already being removed.
      }
    };
    const listeners = {
      'did-start-loading': () => update({ loading: true, failed: null }),
      'did-stop-loading': () => {
        update({ loading: false });
        readNavigation();
      },
      'did-navigate': readNavigation,
      'did-navigate-in-page': readNavigation,
      'did-fail-load': (event: Event) => {
        const failure = event as LoadFailure;
        // Events that `isLoadFailure` rejects leave the facts as they are.
        if (!isLoadFailure(failure)) return;
        // With an empty description the code is shown as text, so `failed` isn't left empty.
        update({ loading: false, failed: failure.errorDescription || String(failure.errorCode) });
      },
      'page-favicon-updated': (event: Event) =>
        update({ favicon: (event as Event & { favicons: string[] }).favicons[0] ?? null }),
      'page-title-updated': (event: Event) => update({ title: (event as Event & { title: string }).title }),
    };
    // Listening starts before the element enters the DOM, so that early events aren't missed.
    for (const [name, listener] of Object.entries(listeners)) view.addEventListener(name, listener);
    place.current.append(view);
    setPage(view);
    return () => {
      for (const [name, listener] of Object.entries(listeners)) view.removeEventListener(name, listener);
      view.remove();
      setPage(null);
      // Without this, the next page would begin with the old title, icon and history flags.
      setFacts(NOTHING);
    };
  }, [place, opened]);
  return { page, facts };
}
