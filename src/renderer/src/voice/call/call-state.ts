export type CallPhase = 'connecting' | 'listening' | 'hearing' | 'working' | 'speaking' | 'muted' | 'error';
export type CallFault = 'connect' | 'denied' | 'noMic';

export interface TranscriptEntry {
  who: 'me' | 'agent';
  text: string;
  agentId?: string;
}

/** The state of a running call. */
export interface CallState {
  phase: CallPhase;
  muted: boolean;
  /** Whether the call is reconnecting to the speech recognition. */
  weak: boolean;
  fault: CallFault | null;
  notice: string;
  /** The words that the person is saying. */
  heard: string;
  /** The sentence that an agent is saying. */
  said: string;
  /** The id of the agent that is speaking. */
  speakerId: string | null;
  transcript: readonly TranscriptEntry[];
  startedAt: number;
}

const TRANSCRIPT_LENGTH = 61;

export const withEntry = (transcript: readonly TranscriptEntry[], entry: TranscriptEntry) =>
  [...transcript, entry].slice(-TRANSCRIPT_LENGTH);
