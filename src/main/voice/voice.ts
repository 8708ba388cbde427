import { handle } from '../ipc/door';
import { focusVoiceCallWindow, sizeVoiceCallWindow } from '../window/call-window';
import { watchInterruptions } from './interruptions';
import { micPermission, openVoiceSettings, requestMic } from './microphone';

export function registerVoiceIPC(): void {
  handle('bolm:voice-status', () => ({ microphone: micPermission() }));
  handle('bolm:voice-request-mic', async () => ({ microphone: await requestMic() }));
  handle('bolm:voice-open-settings', openVoiceSettings);
  handle('bolm:voice-call-focus', focusVoiceCallWindow);
  handle('bolm:voice-call-size', sizeVoiceCallWindow);
  watchInterruptions();
}
