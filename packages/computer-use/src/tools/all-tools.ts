import type { DesktopTools } from '../desktop-tools';

/** Everything that agents can do here, made of `desktop` and the tools beside this file: nothing yet. */
export const desktopTools = new Proxy({} as DesktopTools, {
  get: () => async () => {
    throw new Error('Das geht auf diesem Gerät noch nicht. Nicht erneut versuchen.');
  },
});
