import { logFile } from '../log/log-file';

/** Writes to the voice log. Log only fixed words, durations and error codes, never spoken words or tokens. */
export const voiceLog = logFile('voice.log', 256_000);
