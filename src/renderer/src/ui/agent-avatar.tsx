import { Critter } from 'bolm-ui/critter/critter';
import { type AgentLook, agentLookOf, BRAND_LOOK, type CritterKind } from 'bolm-ui/critter/look';
import type { CritterState } from 'bolm-ui/critter/poses';
import { SUCCESS_MOTION_MS } from 'bolm-ui/critter/styles';
import { useCritterMotion } from 'bolm-ui/critter/use-critter-motion';
import { cx } from 'bolm-ui/cx';
import { memo, useEffect, useMemo, useRef, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import { useStore } from '@/store/state';
import { findAgent } from './people';
import './avatars.css';

const TALK_PULSE_MS = 1800;
const WAKE_MS = 1600;
/** How long the mascot stays in the success state after the motion has ended. */
const JOY_REST_MS = 120;

type LookFields = Pick<Agent, 'icon' | 'avatar_color'>;

/** Returns the look of a stored agent. `fallback` is used if the store no longer has the agent. */
function useAgentLook(agentId: string | null | undefined, fallback?: Partial<LookFields>): AgentLook {
  const icon = useStore(({ agents }) => findAgent(agents, agentId)?.icon) ?? fallback?.icon ?? null;
  const storedColor = useStore(({ agents }) => findAgent(agents, agentId)?.avatar_color);
  const color = storedColor ?? fallback?.avatar_color ?? null;
  return useMemo(() => agentLookOf({ id: agentId, icon, avatar_color: color }), [agentId, icon, color]);
}

/** Returns true for a moment after each new pulse, including the first one. */
function usePulse(pulse: number): boolean {
  const [talking, setTalking] = useState(pulse !== 0);
  useEffect(() => {
    setTalking(pulse !== 0);
    if (pulse === 0) return;
    const timer = setTimeout(() => setTalking(false), TALK_PULSE_MS);
    return () => clearTimeout(timer);
  }, [pulse]);
  return talking;
}

/** Returns true for a moment when the agent changes from sleeping to idle. */
function useWaking(state: string): boolean {
  const [waking, setWaking] = useState(false);
  const previous = useRef(state);
  useEffect(() => {
    const wakes = previous.current === 'sleeping' && state === 'idle';
    previous.current = state;
    setWaking(wakes);
    if (!wakes) return;
    const timer = setTimeout(() => setWaking(false), WAKE_MS);
    return () => clearTimeout(timer);
  }, [state]);
  return waking;
}

function useJoy(joy: unknown, delay: number): boolean {
  const [glad, setGlad] = useState(false);
  useEffect(() => {
    if (!joy) return;
    const start = setTimeout(() => setGlad(true), delay);
    const end = setTimeout(() => setGlad(false), delay + SUCCESS_MOTION_MS + JOY_REST_MS);
    return () => {
      clearTimeout(start);
      clearTimeout(end);
      setGlad(false);
    };
  }, [joy, delay]);
  return glad;
}

interface AgentAvatarProps {
  agentId?: string | null;
  fallback?: Partial<LookFields>;
  seed?: string;
  color?: string | null;
  kind?: CritterKind;
  ears?: CritterKind;
  size: number;
  state?: CritterState;
  /** A counter: every new value other than 0 makes the mascot talk for a moment. */
  pulse?: number;
  typing?: boolean;
  interactive?: boolean;
  still?: boolean;
  title?: string;
  mood?: CritterState | null;
  brand?: boolean;
  lod?: 's';
  frame?: 'body';
  /** Shown within a line of text. */
  line?: boolean;
  joy?: unknown;
  joyDelay?: number;
  /** Draws the mascot only once it scrolls into view, for long lists. */
  lazy?: boolean;
  /** When the mascot moves: while its window has the focus, or is visible. Small windows never get the focus. */
  windowMode?: 'focus' | 'visible';
}

/** Memoised, because a page may show hundreds. Renders again only when its own agent changes. */
export const AgentAvatar = memo(function AgentAvatar(props: AgentAvatarProps) {
  const {
    agentId,
    fallback,
    seed,
    color = null,
    kind,
    ears,
    size,
    state = 'idle',
    pulse = 0,
    typing,
  } = props;
  const {
    interactive = false,
    still = false,
    title,
    mood,
    brand,
    lod,
    frame,
    line,
    lazy,
    joy,
    joyDelay = 0,
    windowMode,
  } = props;

  const isGuide = useStore(({ agents }) => findAgent(agents, agentId)?.kind === 'guide');
  const stored = useAgentLook(agentId, fallback);
  let look: AgentLook = { seed: seed || 'zavi-new-agent', kind: kind ?? ears ?? 'cat', color };
  if (agentId) look = stored;
  if (brand || isGuide) look = BRAND_LOOK;

  const talking = usePulse(pulse);
  const waking = useWaking(state);
  const glad = useJoy(joy, joyDelay);
  let shown: CritterState = state;
  if (glad) shown = 'success';
  else if (mood) shown = mood;
  else if (typing || talking) shown = 'talking';
  else if (waking) shown = 'wake';

  const motion = useCritterMotion({
    size,
    state: shown,
    still: still && !glad,
    follow: interactive,
    windowMode,
  });
  return (
    <span
      ref={motion.ref}
      className={cx('avatar', `avatar-${state}`, line && 'avatar-line')}
      style={{ width: size, height: size }}
      title={title}
    >
      <Critter
        {...look}
        motion={motion.critterMotion}
        state={shown}
        size={size}
        interactive={interactive}
        lod={lod}
        lazy={lazy}
        frame={line ? 'body' : frame}
      />
    </span>
  );
});
