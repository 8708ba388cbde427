/** The live speech-to-text socket of a service, from the service's REST base. */
export const liveSttUrl = (apiBase: string): string =>
  `${apiBase.replace(/\/+$/, '').replace(/^http/i, 'ws')}/bolm/transcribe/stream`;
