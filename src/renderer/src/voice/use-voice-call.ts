import type { CallTarget } from './call-target';

/** Starts a call. None: this app can't make calls yet, and nothing offers one. */
export const useVoiceCall = (): ((target: CallTarget) => void) | null => null;
