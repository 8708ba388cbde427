/*
 * Holds the small parts that the island's views share. The mascot turns a mood into a pose and
 * decides whether it moves, the wave turns levels into bars, and the buttons handle their click
 * before it can reach the island. Only the mascot keeps state, for the start of its jump.
 */
import type { IslandLook } from '@shared/ipc/kinds/island';
import { Critter } from 'bolm-ui/critter/critter';
import { agentLookOf, BRAND_LOOK } from 'bolm-ui/critter/look';
import type { CritterState } from 'bolm-ui/critter/poses';
import { useCritterMotion } from 'bolm-ui/critter/use-critter-motion';
import { cx } from 'bolm-ui/cx';
import { Icon, type IconName } from 'bolm-ui/icon';
import { type MouseEvent, type ReactNode, type Ref, useEffect, useState } from 'react';
import { useChangedRecently } from '../use-changed-recently';

/**
 * Each mood except `done` is also the name of a mascot state and is passed on unchanged.
 */
export type CatMood =
  'idle' | 'thinking' | 'working' | 'waiting' | 'done' | 'error' | 'listening' | 'talking';

/** The success animation starts only when the state changes, so a new mascot is idle for this long first. */
const BEFORE_JUMP_MS = 40;

interface CatProps {
  id?: string | null;
  look?: IslandLook;
  size?: number;
  mood?: CatMood;
  calm: boolean;
  /** A new value makes a done agent's mascot jump again. */
  jump?: string;
  /** The agent's current step. When it changes, the mascot moves for a moment. */
  deed?: string | null;
}

/**
 * Jumping again needs a fresh mount, so for `done` the key follows `jump`. Going from note `a` to
 * note `b` discards the old mascot, and the new one starts idle. In other moods the key stays
 * undefined, so a new `jump` does not interrupt anything.
 */
export const IslandCat = (props: CatProps) => (
  <Cat key={props.mood === 'done' ? props.jump : undefined} {...props} />
);

function Cat({ id, look, size = 22, mood = 'idle', calm, deed }: CatProps) {
  // False only for a mascot that is mounted as done. It then goes from idle to success after the
  // delay, which is the change the animation needs.
  const [landed, setLanded] = useState(mood !== 'done');
  useEffect(() => {
    const timer = setTimeout(() => setLanded(true), BEFORE_JUMP_MS);
    return () => clearTimeout(timer);
  }, []);
  const state: CritterState = mood === 'done' ? (landed ? 'success' : 'idle') : mood;
  // Mood and deed are joined, so a change in either one counts.
  const changed = useChangedRecently(`${mood} ${deed}`);
  // `calm` wins over everything. Otherwise the mascot moves for a while after a change, and keeps
  // moving while listening or talking.
  const still = calm || !(changed || mood === 'listening' || mood === 'talking');
  const motion = useCritterMotion({ size, state, still, windowMode: 'visible' });
  // Falls back to the brand's look when there is no agent, its look is unknown, or it is marked as
  // a guide.
  const drawn = !id || !look || look.guide ? BRAND_LOOK : agentLookOf({ id, ...look });
  return (
    <span
      ref={motion.ref}
      className={cx('isl-cat', mood === 'waiting' && 'waits')}
      style={{ width: size, height: size }}
    >
      <Critter {...drawn} state={state} size={size} motion={calm ? 'reduce' : motion.critterMotion} />
    </span>
  );
}

/** Shows the latest microphone levels as bars, which are scaled down towards the ends. */
export function IslandWave({
  levels,
  bars,
  height,
  tone,
}: {
  levels: readonly number[];
  bars: number;
  height: number;
  tone: 'accent' | 'white';
}) {
  const latest = levels.slice(-bars);
  // Fills up with zeros on the left, so the newest level is at the right end from the start: three
  // levels in five bars give 0, 0, a, b, c.
  const shown = [...Array<number>(bars - latest.length).fill(0), ...latest];
  return (
    <span className={cx('isl-wave', tone)} style={{ height }} aria-hidden="true">
      {shown.map((level, i) => {
        // Falls from 1 in the middle to 0.65 at the left end. With ten bars, index 5 gets 1, index
        // 0 gets 0.65 and index 9 gets 0.72.
        const weight = 1 - (Math.abs(i - bars / 2) / (bars / 2)) * 0.35;
        // Levels from 0.625 up count as full, and silence still leaves a bar of 16%. A level of
        // 0.5 in the middle gives 0.5 * 1.6 = 80%.
        const part = Math.max(16, Math.round(Math.min(1, level * 1.6) * weight * 100));
        return <i key={i} style={{ height: `${part}%` }} />;
      })}
    </span>
  );
}

export const IslandKey = ({ children }: { children: ReactNode }) => <kbd className="isl-key">{children}</kbd>;

export const IslandPulse = ({ tone }: { tone: 'live' | 'wait' | 'rec' }) => (
  <span className={cx('isl-pulse', tone)} aria-hidden="true" />
);

/** Keeps a click on a button from also being a click on the island. */
const only = (act: () => void) => (event: MouseEvent) => {
  event.stopPropagation();
  act();
};

interface IslandButtonProps {
  onPress(): void;
  children: ReactNode;
  variant?: 'soft' | 'primary' | 'danger';
  icon?: IconName;
  wide?: boolean;
  /**
   * Disables the button, so a second press cannot send the action again.
   */
  busy?: boolean;
  /**
   * Replaces the visible text for screen readers, for example to add the agent's name.
   */
  label?: string;
  ref?: Ref<HTMLButtonElement>;
}

export const IslandButton = ({
  onPress,
  children,
  variant = 'soft',
  icon,
  wide,
  busy,
  label,
  ref,
}: IslandButtonProps) => (
  <button
    ref={ref}
    type="button"
    className={cx('isl-button', variant, wide && 'wide')}
    disabled={busy}
    aria-label={label}
    onClick={only(onPress)}
  >
    {icon && <Icon name={icon} size={13} />}
    {children}
  </button>
);

export const IslandIconButton = ({
  icon,
  label,
  tone = 'plain',
  onPress,
}: {
  icon: IconName;
  /**
   * Serves as tooltip and accessible name, since the icon has no text.
   */
  label: string;
  tone?: 'stop' | 'plain';
  onPress(): void;
}) => (
  <button
    type="button"
    className={cx('isl-icon-button', tone)}
    title={label}
    aria-label={label}
    onClick={only(onPress)}
  >
    <Icon name={icon} size={14} />
  </button>
);
