import type Electron from 'electron';

/**
 * Holds a stand-in against Electron's own typings: every member that both have must fit the real one, so
 * the stand-in can't drift. Members that only the stand-in has belong to its control side.
 */
export type Fits<Real> = Partial<Real>;

export type { Electron };

/** Electron's events carry `preventDefault`; its typings ask for more than anybody reads. */
export function hostEvent<Extra extends object>(extra: Extra) {
  const event = {
    defaultPrevented: false,
    preventDefault() {
      event.defaultPrevented = true;
    },
    ...extra,
  };
  return event;
}
