/*
 * Draws the agents' pointers, each labelled with a name and what the agent is doing, with a mascot
 * beside it. `useCursors` supplies the pointers, the language and the clock, and `CursorLayer`
 * calls back for each label and avatar.
 */
import { type BothLanguages, inLang } from '@shared/both-languages';
import type { CursorsBridge } from '@shared/ipc/kinds/cursors';
import { Critter } from 'bolm-ui/critter/critter';
import { useCritterMotion } from 'bolm-ui/critter/use-critter-motion';
import { CursorLayer } from 'bolm-ui/cursors/cursor-layer';
import { useChangedRecently } from '../use-changed-recently';
import './cursors-page.css';
import { type Drawn, useCursors } from './use-cursors';

/** What an agent is doing, in German and English. Shown after its name. */
const ACTIONS: Record<string, BothLanguages> = {
  move: ['bewegt den Zeiger', 'is moving the pointer'],
  click: ['klickt', 'is clicking'],
  double: ['doppelklickt', 'is double-clicking'],
  right: ['klickt mit rechts', 'is right-clicking'],
  scroll: ['scrollt', 'is scrolling'],
  type: ['tippt', 'is typing'],
  idle: ['wartet', 'is waiting'],
};

/** The mascot moves only for a moment after each step, because the window to repaint is as large as the screen. */
function Mascot({ look, seq, size }: Pick<Drawn, 'look' | 'seq'> & { size: number }) {
  // The step's number serves only as a signal of change, so a repeated state with the same `seq`
  // doesn't extend the motion.
  const still = !useChangedRecently(String(seq));
  const { ref, critterMotion } = useCritterMotion({ size, state: 'working', still, windowMode: 'visible' });
  return (
    <span ref={ref}>
      <Critter {...look} state="working" size={size} motion={critterMotion} />
    </span>
  );
}

export function CursorsPage({ bridge }: { bridge: CursorsBridge }) {
  const { drawn, lang, now } = useCursors(bridge);
  // An action missing from `ACTIONS` gets an empty text, and `trim` removes the space left over:
  // “Nora ” becomes “Nora”.
  return (
    <CursorLayer
      className="il-cursors"
      cursors={drawn.map(({ cursor }) => cursor)}
      now={now}
      nameOf={({ name, action }) => `${name} ${inLang(lang, ACTIONS[action] ?? ['', ''])}`.trim()}
      avatarOf={({ id }, size) => {
        // Looks up the entry by id, because the look and the step's number are stored beside the
        // pointer and not in it.
        const its = drawn.find(({ cursor }) => cursor.id === id);
        return its && <Mascot look={its.look} seq={its.seq} size={size} />;
      }}
    />
  );
}
