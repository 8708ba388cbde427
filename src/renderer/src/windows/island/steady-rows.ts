import type { IslandState } from '@shared/ipc/kinds/island';
import { useEffect, useMemo, useRef } from 'react';

/** Returns known rows first, in their old order. Rows that are missing in `now` stay, and get the fields in `ended`. */
const inPlace = <Row extends { id: string }>(
  before: readonly Row[],
  now: readonly Row[],
  ended: Partial<Row>,
): Row[] => [
  ...before.map((old) => now.find(({ id }) => id === old.id) ?? { ...old, ...ended }),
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

/** Keeps rows in place while the pointer is over them. Otherwise, another agent's stop button could move under it. */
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
