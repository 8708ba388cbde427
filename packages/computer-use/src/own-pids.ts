import { app } from 'electron';

/** All processes of this application. */
export const ownPids = (): Set<number> =>
  new Set([process.pid, ...app.getAppMetrics().map(({ pid }) => pid)]);
