import type { BrowserWindow } from 'electron';
import type { EventsOf, WindowKind } from './window-kinds';

type Arguments<Kind extends WindowKind, C extends keyof EventsOf<Kind>> = Extract<
  EventsOf<Kind>[C],
  unknown[]
>;

/** Tells the pages of one kind, now or never: for states that a page reads itself when it starts. */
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
