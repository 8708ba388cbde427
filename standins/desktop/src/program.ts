import { release } from 'node:os';

/** How the running program ends and what it says it is; the start script connects the process itself. */
export const program = {
  /** Ends the process. In unit tests nothing is ended. */
  exit: (_code: number): void => {},
  isPackaged: process.env.BOLM_STANDIN_PACKAGED === '1',
};

export const electronVersions = { ...process.versions, electron: '45.8.2', chrome: '150.0.0.0' };

process.getSystemVersion = () => (process.env.BOLM_STANDIN_PLATFORM === 'darwin' ? '15.5' : release());
