import { type CallTarget, openVoiceCall } from './call-target';
import { useVoiceSettings } from './voice-settings';

/** Starts a call, or brings it forward; null while it isn't known in which language the person speaks. */
export function useVoiceCall(): ((target: CallTarget) => void) | null {
  const { language } = useVoiceSettings();
  return language ? openVoiceCall : null;
}
