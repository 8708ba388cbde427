import type { z } from 'zod';
import { mainMessages, messages, requests } from './contract';
import type { Events } from './events';

/**
 * Every kind of window whose page talks with the application process. This one entry makes a kind: the build takes
 * its page and bridge script from here, the door accepts from its pages what stands here and nothing else, and
 * `sendTo` sends it only its own events. Bridges take only types from this file.
 */
export const windowKinds = {
  /** The whole chat interface. */
  main: {
    page: 'index.html',
    bridge: 'main',
    requests,
    messages: { ...messages, ...mainMessages },
    events: {} as Events,
  },
  /** A running voice call. The main page opens it, draws it and keeps the call itself. */
  call: { page: 'call.html', bridge: 'main', requests, messages, events: {} },
} satisfies Record<string, Contract>;

interface Contract {
  /** Beside the main page. */
  page: string;
  /** A script in `src/bridges`. */
  bridge: string;
  requests: Record<string, { schema: z.ZodType }>;
  messages: Record<string, { schema: z.ZodType }>;
  /** Only a type: channels with their arguments. */
  events: object;
}

export type WindowKind = keyof typeof windowKinds;
export type EventsOf<Kind extends WindowKind> = (typeof windowKinds)[Kind]['events'];

/** Kinds may share channels, so all of them together are the intersection. */
type Every<Part extends keyof Contract> = {
  [Kind in WindowKind]: (contract: (typeof windowKinds)[Kind][Part]) => void;
}[WindowKind] extends (contract: infer All) => void
  ? All
  : never;

type Requests = Every<'requests'>;
type Messages = Every<'messages'>;
type AllEvents = Every<'events'>;
type ArgumentIn<Entry> = Entry extends { schema: z.ZodType<infer Argument> } ? Argument : never;

export type RequestChannel = keyof Requests;
export type MessageChannel = keyof Messages;
export type EventChannel = keyof AllEvents;
export type RequestArgument<C extends RequestChannel> = ArgumentIn<Requests[C]>;
export type MessageArgument<C extends MessageChannel> = ArgumentIn<Messages[C]>;
export type EventArguments<C extends EventChannel> = Extract<AllEvents[C], unknown[]>;
export type Answer<C extends RequestChannel> = Requests[C] extends { answer?: () => infer Result }
  ? Result
  : never;
