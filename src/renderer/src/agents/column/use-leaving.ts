import { useEffect, useMemo, useRef, useState } from 'react';
import { closeAgentColumn } from '@/store/panels';
import { openColumnForm } from '@/store/place/column-form';
import { awaitPlace } from '@/store/place/late-places';
import type { AgentColumnContext, PageForm } from './column-context';
import type { Place } from './page-frame';
import { agentPageParent, agentPageStack } from './page-stack';

const previousStack = (stack: string[]) =>
  stack.length > 1 ? stack.slice(0, -1) : agentPageStack(agentPageParent(stack[0]!) ?? 'overview');

/** Returns the functions that change the page or close the column. They ask about unsaved edits and wait for a save. */
export function useLeaving(
  setPlace: (next: (at: Place) => Place) => void,
  setItemKey: (key: string | null) => void,
) {
  const form = useRef<PageForm | null>(null);
  /**
   * Where the person wants to go once the page is saved or they have decided about their edits. `isAwaited` returns
   * false if they have turned to something else in the meantime, such as writing.
   */
  const wish = useRef<{ go: () => void; stay?: () => void; isAwaited: () => boolean } | null>(null);
  /** Why the person can't leave yet: edits that aren't saved, or that are being saved. */
  const [held, setHeld] = useState<'edits' | 'saving' | null>(null);

  const moves = useMemo(() => {
    const hold = (next: typeof wish.current) => {
      const last = wish.current;
      wish.current = next;
      if (last !== next) last?.stay?.();
      setHeld(next && (form.current?.saving ? 'saving' : 'edits'));
    };
    const guarded = (go: () => void, stay?: () => void) =>
      form.current?.dirty ? hold({ go, stay, isAwaited: awaitPlace() }) : go();
    const awaited = () => (wish.current?.isAwaited() ? wish.current : null);
    /** Called when the edits are saved or discarded, so that the person can leave. */
    const leave = (go?: () => void) => {
      form.current = null;
      if (go && go === wish.current?.go) wish.current = null;
      hold(null);
      go?.();
    };
    const move = (direction: Place['direction'], next: (stack: string[]) => string[]) =>
      setPlace((at) => ({ ...at, direction, stack: next(at.stack) }));
    return {
      guarded,
      go: (page, options = {}) =>
        guarded(() => {
          if (options.itemKey !== undefined) setItemKey(options.itemKey);
          move('forward', (stack) => [...stack, page]);
        }),
      back: () => guarded(() => move('back', previousStack)),
      close: () => guarded(closeAgentColumn),
      setForm: (next) => {
        form.current = next;
        if (next && !next.dirty && wish.current) leave(awaited()?.go);
        else hold(next && awaited());
      },
      finish: () => leave(awaited()?.go ?? (() => move('back', previousStack))),
      discard: () => leave(wish.current?.go),
      keep: () => hold(null),
      wait: () => setHeld(null),
      isAwaited: () => awaited() !== null,
    } satisfies Partial<AgentColumnContext> &
      Record<'guarded' | 'discard' | 'keep' | 'wait' | 'isAwaited', unknown>;
  }, [setPlace, setItemKey]);

  useEffect(
    () => openColumnForm({ hasEdits: () => form.current?.dirty ?? false, ask: moves.guarded }),
    [moves],
  );

  return { moves, held };
}
