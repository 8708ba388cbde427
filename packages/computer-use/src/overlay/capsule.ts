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
  /** The setup agent, which has the brand's look. */
  guide: boolean;
}

/** Push-to-talk's answer, which can have a row of its own. */
export interface CapsuleVoice {
  phase: string;
  text: string;
  agentId?: string | null;
  name?: string | null;
}

/** Who works on this computer now. */
export interface OverlayControl {
  /** At least one; the one with the latest step comes first. */
  agents: CapsuleRow[];
  mode: CapsuleMode;
  /** Some of them show something on the stage. */
  canHideHints: boolean;
}

interface OverlayEvents {
  /** Null when nobody is left. The same as `overlayControl` answers from now on. */
  control: [control: OverlayControl | null];
  /** It came, went or moved: `overlayRect` answers anew. */
  placed: [];
  /** The person has pressed Stop; nobody has answered yet. */
  stopping: [agentId: string];
  /** The agent no longer works on this computer. */
  ended: [agentId: string];
  'hide-hints': [];
  'voice-stop': [];
  'voice-expanded': [open: boolean];
  reset: [];
}

export const overlayEvents = new EventEmitter<OverlayEvents>();

/** All that the capsule shows and where it stands. Whoever changes it calls `redraw`. */
export const capsule = {
  state: EMPTY_STATE,
  looks: new Map<string, AgentLookSource>(),
  /** Agents whose own status says that they work or wait. */
  busy: new Set<string>(),
  progress: new Map<string, AgentProgress>(),
  /** Agents that show something on the stage. */
  hinting: new Set<string>(),
  voice: null as CapsuleVoice | null,
  voiceExpanded: false,
  voiceMeasure: null as MessageMeasure | null,
  /** Where it stands aside for an agent's click. */
  aside: null as Point | null,
  /** The running drag has pulled it out of its home. */
  detached: false,
  /** The running drag holds it at this display's home. */
  snappedTo: null as Display | null,
  /** Capsule and home reach for each other: the window spans both. */
  reaching: false,
};

export const isEmpty = (): boolean => capsule.state.sessions.length === 0 && !capsule.voice;

let draw = async (): Promise<void> => {};

export function drawWith(drawer: () => Promise<void>): void {
  draw = drawer;
}

/** Brings window and page to what `capsule` says; done once they are there. */
export const redraw = (): Promise<void> =>
  draw().catch((error) => console.error('[Overlay] The capsule could not be drawn:', error));
