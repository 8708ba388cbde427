import type { CritterState } from 'bolm-ui/critter/poses';
import type { CallFault, CallPhase } from './call-state';

export interface CallLine {
  who?: string;
  text: string;
  /** The rest of the answer, which hasn't been read aloud yet. */
  later?: string;
  /** Whether a caret shows that the person is still speaking. */
  caret?: boolean;
  quiet?: boolean;
}

export interface CallViewAgent {
  id: string;
  name: string;
  mood: CritterState;
}

export interface SwitchItem {
  id: string;
  name: string;
  subtitle: string;
  current: boolean;
}

/** All that the call's window shows, and the actions of its buttons. */
export interface CallView {
  os: 'mac' | 'win';
  /** The name of the whole view for screen readers. */
  label: string;
  title: string;
  /** Whether the call is with all agents of a channel. */
  channel: boolean;
  startedAt: number;
  phase: CallPhase;
  muted: boolean;
  weak: boolean;
  error: { text: string; fault: CallFault } | null;
  /** A notice that the agent is paused or has an error, and so probably won't answer. */
  unreachable: string | null;
  notice: string;
  agents: readonly CallViewAgent[];
  group: boolean;
  speakerId: string | null;
  /** Reports the loudness of the current voice many times a second, from 0 to 1. Returns the unsubscribe function. */
  onLevel: (listener: (level: number) => void) => () => void;
  before: CallLine | null;
  now: CallLine | null;
  switchItems: readonly SwitchItem[];
  onSwitch?: (agentId: string) => void;
  onMute: () => void;
  onWrite: () => void;
  onEnd: () => void;
  onShowMain: () => void;
  onRetry: () => void;
  onOpenSettings?: () => void;
}
