export interface CallTarget {
  kind: 'dm';
  channelId: string;
  agentId: string;
}

/** Starts a call. None: this app can't make calls yet, and nothing offers one. */
export const useVoiceCall = (): ((target: CallTarget) => void) | null => null;
