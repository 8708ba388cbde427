import type { CapsuleMode, Size } from './shape';
import type { AgentProgress, CapsuleStep } from './step';

interface Area extends Size {
  x: number;
  y: number;
}

/** An agent at work on this computer, as the capsule and the island show it. */
export interface CapsuleRow {
  id: string;
  name: string;
  icon: string | null;
  avatarColor: string | null;
  /** Whether this is the guide, which always has the product's own mascot. */
  guide: boolean;
  step: CapsuleStep;
  steps: number;
  /** In ms since 1970. */
  startedAt: number;
  /** When the row appeared. Rows are sorted by this time, so an agent keeps its place when its next task starts. */
  cameAt: number;
  /** The agent's run is over, and its row disappears soon. */
  ending: boolean;
  stopping: boolean;
  stopped: boolean;
  /** Why the last stop failed. */
  stopError: string | null;
  progress: AgentProgress | null;
  /** Only in the row that shows an answer to push-to-talk. */
  voice?: { phase: string; text: string };
  /** In the row of a spoken answer: id of the agent whose look it has. */
  lookId?: string | null;
}

/** Everything that the capsule's page renders. Elapsed times are relative to `now`. */
export interface CapsulePayload {
  mode: CapsuleMode;
  listOpen: boolean;
  /** The capsule is attached to the display's top edge, where it has no upper corners. */
  docked: boolean;
  notch: Size | null;
  /** Size of the capsule, without `bleed`. */
  size: Size;
  /** How far the window extends above the display, in points. */
  bleed: number;
  /** The capsule isn't at its usual place, so a button offers to move it back. */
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

/** Sent when nothing is left to show: the page makes the capsule disappear. */
export interface CapsuleClosing {
  mode: CapsuleMode;
  agents: [];
  size: Size;
}

/** Describes the black drop between a dragged capsule and its usual place at the screen's top edge. */
export interface GooFrame {
  /** In screen coordinates. `capsule` and `island` are relative to it. */
  window: Area;
  capsule: Area;
  island: Area;
  /** Rises from 0, where the drop appears, to 1, where the capsule snaps to its usual place. */
  t: number;
  /** The drop leans towards this upper corner of the capsule, the one nearer to the usual place. */
  corner: 'left' | 'right';
}
