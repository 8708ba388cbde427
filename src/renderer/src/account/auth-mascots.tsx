/*
 * Shows a decorative row of five mascots that is hidden from screen readers. They are drawn after
 * the first paint, and their mood follows the form: `shut` makes them sleep whatever `mood` says,
 * and without a mood they are idle.
 */
import { critterKindOf } from 'bolm-ui/critter/look';
import type { CritterState } from 'bolm-ui/critter/poses';
import { useEffect, useRef, useState } from 'react';
import { afterPaint } from '@/lib/after-paint';
import { AgentAvatar } from '@/ui/agent-avatar';

const MASCOTS = [
  { seed: 'bolm-ella-3', size: 30 },
  { seed: 'bolm-theo-2', size: 38 },
  { seed: 'bolm-mila-2', size: 32 },
  { seed: 'bolm-nora-9', size: 40 },
  { seed: 'bolm-paul-7', size: 28 },
];

/** Hides the snoring of the mascots: here, they only close their eyes while the person types a password. */
function hideSnoring(row: HTMLElement): void {
  for (const { shadowRoot } of row.querySelectorAll('zavi-critter')) {
    // Skips a mascot that has no shadow root yet or already has the style, so repeated calls don't
    // add it twice.
    if (!shadowRoot || shadowRoot.querySelector('style[data-auth]')) continue;
    const style = document.createElement('style');
    // Sets the `data-auth` attribute that the check above looks for.
    style.dataset.auth = '';
    style.textContent = '.z{display:none!important}';
    shadowRoot.append(style);
  }
}

export function AuthMascots({ shut, mood }: { shut: boolean; mood?: CritterState | null }) {
  const row = useRef<HTMLDivElement>(null);
  // Render the form first, and the mascots once it is visible.
  const [drawn, setDrawn] = useState(false);
  useEffect(() => afterPaint(() => setDrawn(true)), []);
  // Has no dependency list on purpose: the mascots appear in a later render, and the style has to
  // reach them then.
  useEffect(() => {
    if (row.current) hideSnoring(row.current);
  });
  return (
    <div className="ob-cats" ref={row} aria-hidden="true">
      {drawn &&
        MASCOTS.map(({ seed, size }) => (
          <AgentAvatar
            key={seed}
            seed={seed}
            kind={critterKindOf(seed)}
            size={size}
            frame="body"
            interactive
            mood={shut ? 'sleeping' : (mood ?? 'idle')}
          />
        ))}
    </div>
  );
}
