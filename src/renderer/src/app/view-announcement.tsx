import { useEffect, useState } from 'react';

/** The delay before the announcement, so that the view has loaded. */
const OPEN_AFTER_MS = 500;

interface ViewAnnouncementProps {
  /** Identifies the open view. */
  id: string | null;
  /** Selects the element that has the view's name. */
  element: string;
}

/** Announces the name of an opened main view or panel to screen readers, because it doesn't take the focus. */
export function ViewAnnouncement({ id, element }: ViewAnnouncementProps) {
  const [word, setWord] = useState('');
  useEffect(() => {
    setWord('');
    if (id === null) return;
    const timer = setTimeout(() => {
      const shown = document.querySelector(element);
      if (!shown?.contains(document.activeElement)) setWord(shown?.ariaLabel ?? '');
    }, OPEN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [id, element]);
  return (
    <p className="bw-sr" role="status">
      {word}
    </p>
  );
}
