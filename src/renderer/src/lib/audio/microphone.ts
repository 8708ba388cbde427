/** The person's microphone as speech recognition wants it. Whoever opens it also gives it back. */
export const openMicrophone = (): Promise<MediaStream> =>
  navigator.mediaDevices.getUserMedia({
    audio: { echoCancellation: true, noiseSuppression: true, channelCount: 1 },
  });

export function closeMicrophone(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** Whether the person or the system said no; else there is no microphone that works. */
export const isRefused = (failure: unknown): boolean =>
  failure instanceof DOMException && ['NotAllowedError', 'SecurityError'].includes(failure.name);
