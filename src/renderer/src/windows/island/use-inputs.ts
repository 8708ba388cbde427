import type { IslandBridge, IslandState } from '@shared/ipc/kinds/island';
import { useEffect, useState } from 'react';

const OPEN_MS = 120;
const CLOSE_MS = 280;
const KEPT_LEVELS = 60;
const NO_LEVELS: readonly number[] = [];

/** Returns what the application process sends. Reports that the page is ready once it listens to all of it. */
export function useInputs(bridge: IslandBridge) {
  const [state, setState] = useState<IslandState | null>(null);
  const [hovered, setHovered] = useState(false);
  const [dodging, setDodging] = useState(false);
  const [folded, setFolded] = useState(false);
  const [levels, setLevels] = useState(NO_LEVELS);

  useEffect(() => {
    const ends = [
      bridge.onState((next) => {
        setState(next);
        if (next.talk?.phase !== 'listen') setLevels(NO_LEVELS);
      }),
      bridge.onHover((over) => setHovered(over === true)),
      bridge.onDodge((aside) => setDodging(aside === true)),
      bridge.onWing((fold) => setFolded(fold === true)),
      bridge.onLevel((level) => setLevels((last) => [...last.slice(-KEPT_LEVELS), Number(level) || 0])),
    ];
    bridge.ready();
    return () => {
      for (const end of ends) end();
    };
  }, [bridge]);

  return { state, hoverOpen: useSettled(hovered), dodging, folded, levels };
}

/** Returns `hovered` with a delay, so that the island doesn't open when the pointer only passes over it. */
function useSettled(hovered: boolean): boolean {
  const [settled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(hovered), hovered ? OPEN_MS : CLOSE_MS);
    return () => clearTimeout(timer);
  }, [hovered]);
  return settled;
}
