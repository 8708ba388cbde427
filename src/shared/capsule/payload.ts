import type { CapsuleMode, Size } from './shape';
import type { AgentProgress, CapsuleStep } from './step';

interface Area extends Size {
  x: number;
  y: number;
}

/** One agent at work on this computer, as capsule and island show it. */
export interface CapsuleRow {
  id: string;
  name: string;
  icon: string | null;
  avatarColor: string | null;
  /** The setup agent, which has the brand's look. */
  guide: boolean;
  step: CapsuleStep;
  steps: number;
  /** In ms since 1970. */
  startedAt: number;
  /** It keeps its place in the list with its next task. */
  cameAt: number;
  /** Its run is over and it is about to leave. */
  ending: boolean;
  stopping: boolean;
  stopped: boolean;
  /** Why the last stop failed. */
  stopError: string | null;
  progress: AgentProgress | null;
  /** Push-to-talk's answer has a row of its own. */
  voice?: { phase: string; text: string };
  /** Whose look a spoken answer has. */
  lookId?: string | null;
}

/** Everything that the capsule's page draws. Elapsed times are counted from `now`. */
export interface CapsulePayload {
  mode: CapsuleMode;
  listOpen: boolean;
  /** It sits at its home, where it has no upper corners. */
  docked: boolean;
  notch: Size | null;
  /** Without `bleed`. */
  size: Size;
  /** So many points of the window's top lie above the display. */
  bleed: number;
  /** It can be sent back to its home. */
  canHome: boolean;
  platform: string;
  locale: string;
  now: number;
  agents: CapsuleRow[];
  messageExpanded: boolean;
  messageMax: number;
  canHideHints: boolean;
  display: { id: string };
}

/** Nothing is left to show: the page lets the capsule go. */
export interface CapsuleClosing {
  mode: CapsuleMode;
  agents: [];
  size: Size;
}

/** Capsule and home reaching for each other while it is dragged. */
export interface GooFrame {
  /** On the screen; the others are within it. */
  window: Area;
  capsule: Area;
  island: Area;
  /** 1 at the magnet, 0 where the pull begins. */
  t: number;
  /** The capsule's upper corner that points to its home. */
  corner: 'left' | 'right';
}
