export type CallPhase = 'connecting' | 'listening' | 'hearing' | 'working' | 'speaking' | 'muted' | 'error';
export type CallFault = 'connect' | 'denied' | 'noMic';

export interface TranscriptEntry {
  who: 'me' | 'agent';
  text: string;
  agentId?: string;
}

/** What a running call shows. */
export interface CallState {
  phase: CallPhase;
  muted: boolean;
  /** The way to the service is being made anew. */
  weak: boolean;
  fault: CallFault | null;
  notice: string;
  /** What the person is saying. */
  heard: string;
  /** The sentence that is being read aloud, and whose it is. */
  said: string;
  speakerId: string | null;
  transcript: readonly TranscriptEntry[];
  startedAt: number;
}

const TRANSCRIPT_LENGTH = 61;

export const withEntry = (transcript: readonly TranscriptEntry[], entry: TranscriptEntry) =>
  [...transcript, entry].slice(-TRANSCRIPT_LENGTH);
