import { release } from 'node:os';

/** How the application exits, and whether it counts as packaged. */
export const program = {
  /** Ends the process. `run.ts` sets this, so it does nothing in unit tests. */
  exit: (_code: number): void => {},
  isPackaged: process.env.BOLM_STANDIN_PACKAGED === '1',
};

export const electronVersions = { ...process.versions, electron: '45.8.2', chrome: '150.0.0.0' };

process.getSystemVersion = () => (process.env.BOLM_STANDIN_PLATFORM === 'darwin' ? '15.5' : release());
