import type { CritterState } from 'bolm-ui/critter/poses';
import type { CallFault, CallPhase } from './call-state';

export interface CallLine {
  who?: string;
  text: string;
  /** The rest of the sentence, which is still to be said. */
  later?: string;
  /** The person goes on speaking. */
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

/** All that the call's window draws, and what it can ask for. */
export interface CallView {
  os: 'mac' | 'win';
  /** What the whole view is, for who can't see it. */
  label: string;
  title: string;
  /** It takes place in a channel. */
  channel: boolean;
  startedAt: number;
  phase: CallPhase;
  muted: boolean;
  weak: boolean;
  error: { text: string; fault: CallFault } | null;
  /** Why the agent may not answer. */
  unreachable: string | null;
  notice: string;
  agents: readonly CallViewAgent[];
  group: boolean;
  speakerId: string | null;
  /** Tells how loud the voice is that is heard now, from 0 to 1; many times a second. */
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
