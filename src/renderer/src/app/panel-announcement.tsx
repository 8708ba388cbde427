import { useEffect, useState } from 'react';

/** The delay before the announcement, so that the view in the panel has loaded. */
const OPEN_AFTER_MS = 500;

/** Announces the name of an opened panel to screen readers, because the panel doesn't take the focus. */
export function PanelAnnouncement({ panel }: { panel: string | null }) {
  const [word, setWord] = useState('');
  useEffect(() => {
    setWord('');
    if (panel === null) return;
    const timer = setTimeout(() => {
      const shown = document.querySelector('.panel > section');
      if (!shown?.contains(document.activeElement)) setWord(shown?.ariaLabel ?? '');
    }, OPEN_AFTER_MS);
    return () => clearTimeout(timer);
  }, [panel]);
  return (
    <p className="bw-sr" role="status">
      {word}
    </p>
  );
}
