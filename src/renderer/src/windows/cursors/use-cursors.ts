/*
 * Turns the agent records from the bridge into the pointers that the page draws. Each state passes
 * through `nextDrawn`, which compares it with the last drawn list by id and `seq`. A clock ticks
 * beside it while at least one pointer is drawn.
 */
import type { AgentCursor, CursorState, CursorsBridge } from '@shared/ipc/kinds/cursors';
import { type AgentLook, agentLookOf, BRAND_LOOK, colorOfLook } from 'bolm-ui/critter/look';
import { type Cursor, type CursorField, cursorStep } from 'bolm-ui/cursors/cursor-step';
import { useEffect, useState } from 'react';

const MOST = 12;

/** An agent's pointer as the page shows it. `seq` is the number of its latest step. */
export interface Drawn {
  cursor: Cursor;
  look: AgentLook;
  seq: number;
}

const lookOf = ({ id, guide, icon, avatarColor }: AgentCursor): AgentLook => {
  const look = guide ? BRAND_LOOK : agentLookOf({ id, icon, avatar_color: avatarColor });
  // Stores the resolved color in the look, so that the pointer and its mascot share it.
  return { ...look, color: colorOfLook(look) };
};

/** Moves the pointers whose `seq` has changed, and drops those that are missing from `records`. */
export function nextDrawn(
  drawn: readonly Drawn[],
  records: readonly AgentCursor[],
  field: CursorField,
  now: number,
): Drawn[] {
  return records.slice(0, MOST).flatMap((record) => {
    const previous = drawn.find(({ cursor }) => cursor.id === record.id);
    // Returning the old entry ignores other changes in the record, such as new coordinates, until
    // `seq` changes.
    if (previous?.seq === record.seq) return [previous];
    const look = lookOf(record);
    const { id, name, x, y, action, seq } = record;
    const input = { id, name, x, y, action, color: look.color ?? '' };
    const cursor = cursorStep(input, field, now, previous?.cursor);
    // Without a result from `cursorStep`, the pointer is left out, and the next record for this id
    // counts as new.
    return cursor ? [{ cursor, look, seq }] : [];
  });
}

export function useCursors(bridge: CursorsBridge) {
  const [drawn, setDrawn] = useState<Drawn[]>([]);
  const [lang, setLang] = useState<'de' | 'en'>('de');
  const [now, setNow] = useState(Date.now);

  useEffect(() => {
    const end = bridge.onState((state: CursorState | null) => {
      // A null state or one without a list keeps the last pointers on the page, while an empty
      // list removes them.
      if (!Array.isArray(state?.cursors)) return;
      const field = state.size ?? { width: innerWidth, height: innerHeight };
      // A state without a language keeps the current one.
      if (state.lang) setLang(state.lang === 'en' ? 'en' : 'de');
      const time = Date.now();
      setNow(time);
      setDrawn((last) => nextDrawn(last, state.cursors, field, time));
    });
    bridge.ready();
    return end;
  }, [bridge]);

  // As a dependency, this boolean keeps the timer running from state to state; it starts or stops
  // only when the list fills or empties.
  const any = drawn.length > 0;
  useEffect(() => {
    if (!any) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [any]);
  return { drawn, lang, now };
}
