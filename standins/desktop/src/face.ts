import type Electron from 'electron';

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
