import type { CritterState } from 'bolm-ui/critter/poses';
import { useEffect, useRef } from 'react';
import { AgentAvatar } from '@/ui/agent-avatar';

const MASCOTS = [
  { seed: 'bolm-mila-4', size: 30 },
  { seed: 'bolm-theo-11', size: 38 },
  { seed: 'bolm-ida-7', size: 32 },
  { seed: 'bolm-emil-2', size: 40 },
  { seed: 'bolm-juno-9', size: 28 },
];

/** They only shut their eyes: nobody sleeps here. */
function hideSnoring(row: HTMLElement): void {
  for (const { shadowRoot } of row.querySelectorAll('zavi-critter')) {
    if (!shadowRoot || shadowRoot.querySelector('style[data-auth]')) continue;
    const style = document.createElement('style');
    style.dataset.auth = '';
    style.textContent = '.z{display:none!important}';
    shadowRoot.append(style);
  }
}

export function AuthMascots({ shut, mood }: { shut: boolean; mood?: CritterState | null }) {
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (row.current) hideSnoring(row.current);
  });
  return (
    <div className="ob-cats" ref={row} aria-hidden="true">
      {MASCOTS.map(({ seed, size }) => (
        <AgentAvatar
          key={seed}
          seed={seed}
          size={size}
          interactive
          mood={shut ? 'sleeping' : (mood ?? 'idle')}
        />
      ))}
    </div>
  );
}
