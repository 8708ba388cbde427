/*
 * Runs the service as a process of its own, set up from environment variables, and closes it
 * before exiting when a signal arrives.
 */
import { startService } from './service';

const running = await startService({
  port: Number(process.env.PORT ?? 8787),
  pace: Number(process.env.BOLM_STANDIN_PACE ?? 1),
  log: process.env.BOLM_STANDIN_QUIET ? undefined : (line) => console.log(line),
});
console.log(`Service with demo data on ${running.url}`);

const stop = () => void running.close().then(() => process.exit(0));
process.once('SIGINT', stop);
process.once('SIGTERM', stop);
