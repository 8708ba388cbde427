/** Opens the microphone with settings for speech recognition. The caller has to close it with `closeMicrophone`. */
export const openMicrophone = (): Promise<MediaStream> =>
  navigator.mediaDevices.getUserMedia({
    audio: { echoCancellation: true, noiseSuppression: true, channelCount: 1 },
  });

export function closeMicrophone(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** Returns whether the person or the system denied access. Other failures mean that no microphone works. */
export const isRefused = (failure: unknown): boolean =>
  failure instanceof DOMException && ['NotAllowedError', 'SecurityError'].includes(failure.name);
