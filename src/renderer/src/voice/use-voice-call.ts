import { type CallTarget, openVoiceCall } from './call-target';
import { useVoiceSettings } from './voice-settings';

/** Returns a function that starts a call or shows the running one. Null until the person's voice language is known. */
export function useVoiceCall(): ((target: CallTarget) => void) | null {
  const { language } = useVoiceSettings();
  return language ? openVoiceCall : null;
}
