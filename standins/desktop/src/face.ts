import type Electron from 'electron';

export type { Electron };

/** Creates an event with those members of Electron's events that the application uses. */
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
