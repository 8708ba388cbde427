import { useEffect, useState } from 'react';

/** The panel's view has loaded by then. */
const OPEN_AFTER_MS = 500;

/** A panel opens beside the work and leaves the focus where it is: who can't see it is told its name. */
export function PanelWord({ panel }: { panel: string | null }) {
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
