import type { BrowserWindow } from 'electron';
import type { EventsOf, WindowKind } from './window-kinds';

type Arguments<Kind extends WindowKind, C extends keyof EventsOf<Kind>> = Extract<
  EventsOf<Kind>[C],
  unknown[]
>;

/** Sends to the open pages of one kind. Nothing is kept for later pages: they read the state when they start. */
export type SendTo = <Kind extends WindowKind, C extends keyof EventsOf<Kind>>(
  kind: Kind,
  channel: C & string,
  ...args: Arguments<Kind, C>
) => void;

export type SendToWindow = <Kind extends WindowKind, C extends keyof EventsOf<Kind>>(
  kind: Kind,
  window: BrowserWindow,
  channel: C & string,
  ...args: Arguments<Kind, C>
) => void;
