import { systemPreferences } from 'electron';
import { handle } from '../ipc/door';
import { focusVoiceCallWindow } from '../window/call-window';

type Microphone = 'granted' | 'denied' | 'undetermined';

function microphone(): { microphone: Microphone } {
  if (process.platform !== 'darwin' && process.platform !== 'win32') return { microphone: 'granted' };
  const access = systemPreferences.getMediaAccessStatus('microphone');
  if (access === 'granted') return { microphone: 'granted' };
  return { microphone: access === 'denied' || access === 'restricted' ? 'denied' : 'undetermined' };
}

export function registerVoiceIPC(): void {
  handle('bolm:voice-status', microphone);
  handle('bolm:voice-call-focus', focusVoiceCallWindow);
}
