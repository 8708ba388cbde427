import type { IslandState } from '@shared/ipc/kinds/island';
import { useEffect, useMemo, useRef } from 'react';

/** Known rows first, in their old order; whoever has left keeps the place as one that is done. */
const inPlace = <Row extends { id: string }>(
  before: readonly Row[],
  now: readonly Row[],
  over: Partial<Row>,
): Row[] => [
  ...before.map((old) => now.find(({ id }) => id === old.id) ?? { ...old, ...over }),
  ...now.filter(({ id }) => !before.some((old) => old.id === id)),
];

function steady(before: IslandState, now: IslandState): IslandState {
  const { control } = now;
  return {
    ...now,
    looks: { ...before.looks, ...now.looks },
    agents: inPlace(before.agents, now.agents, { mood: 'done', line: null }),
    control: control && {
      ...control,
      agents: inPlace(before.control?.agents ?? [], control.agents, { ending: true, stopping: false }),
    },
  };
}

/** While the pointer rests on the rows they stay where they are: no other agent's Stop may slip under it. */
export function useSteadyRows(state: IslandState | null, pointed: boolean): IslandState | null {
  const shown = useRef(state);
  const next = useMemo(() => {
    const before = shown.current;
    return pointed && state && before?.kind === state.kind ? steady(before, state) : state;
  }, [state, pointed]);
  useEffect(() => {
    shown.current = next;
  }, [next]);
  return next;
}
