import { EventEmitter } from 'node:events';
import type { CapsuleRow } from '@shared/capsule/payload';
import type { CapsuleMode } from '@shared/capsule/shape';
import type { AgentProgress } from '@shared/capsule/step';
import type { MessageMeasure } from '@shared/ipc/kinds/capsule';
import type { Display, Point } from 'electron';
import { EMPTY_STATE } from './sessions';

export interface AgentLookSource {
  name: string;
  icon: string | null;
  avatar_color: string | null;
  /** The agent is the guide, which has the brand's look. */
  guide: boolean;
}

/** A spoken answer of push-to-talk, which can have a row of its own in the capsule. */
export interface CapsuleVoice {
  phase: string;
  text: string;
  agentId?: string | null;
  name?: string | null;
}

/** The agents that operate this computer now. */
export interface OverlayControl {
  /** At least one. The agent with the latest step comes first. */
  agents: CapsuleRow[];
  mode: CapsuleMode;
  /** Some agents show hints on the stage. */
  canHideHints: boolean;
}

interface OverlayEvents {
  /** The new result of `overlayControl`: null when no agent is left. */
  control: [control: OverlayControl | null];
  /** The capsule was shown, hidden or moved, so the result of `overlayRect` has changed. */
  placed: [];
  /** The person has clicked Stop. The service may not have responded yet. */
  stopping: [agentId: string];
  /** The agent no longer works on this computer. */
  ended: [agentId: string];
  'hide-hints': [];
  'voice-stop': [];
  'voice-expanded': [open: boolean];
  reset: [];
}

export const overlayEvents = new EventEmitter<OverlayEvents>();

/** Everything that the capsule shows, and where it is. Call `redraw` after each change. */
export const capsule = {
  state: EMPTY_STATE,
  looks: new Map<string, AgentLookSource>(),
  /** Agents whose own status says that they work or wait. */
  busy: new Set<string>(),
  progress: new Map<string, AgentProgress>(),
  /** Agents that show hints on the stage. */
  hinting: new Set<string>(),
  voice: null as CapsuleVoice | null,
  voiceExpanded: false,
  voiceMeasure: null as MessageMeasure | null,
  /** Where the capsule is while it makes room for an agent's click. */
  aside: null as Point | null,
  /** The current drag has pulled the capsule away from the top edge. */
  detached: false,
  /** The current drag holds the capsule at the top edge of this display. */
  snappedTo: null as Display | null,
  /** A black drop is drawn between the top edge and the dragged capsule. The window contains drop and capsule. */
  reaching: false,
};

export const isEmpty = (): boolean => capsule.state.sessions.length === 0 && !capsule.voice;

let draw = async (): Promise<void> => {};

export function setRenderer(drawer: () => Promise<void>): void {
  draw = drawer;
}

/** Updates the window and its page to match `capsule`. Resolves once that is done. */
export const redraw = (): Promise<void> =>
  draw().catch((error) => console.error('[Overlay] The capsule could not be drawn:', error));
