import { logFile } from '../log/log-file';

/** Fixed words, durations and error codes: never what somebody said, and no token. */
export const voiceLog = logFile('voice.log', 256_000);
