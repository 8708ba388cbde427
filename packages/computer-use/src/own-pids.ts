import { app } from 'electron';

/** Returns the ids of all processes of this application. */
export const ownPids = (): Set<number> =>
  new Set([process.pid, ...app.getAppMetrics().map(({ pid }) => pid)]);
