import type { z } from 'zod';
import { mainMessages, messages, requests } from './contract';
import type { Events } from './events';
import { type CapsuleEvents, capsuleMessages } from './kinds/capsule';
import { type CatEvents, catMessages } from './kinds/cat';
import { type CursorsEvents, cursorsMessages } from './kinds/cursors';
import { type IslandEvents, islandMessages } from './kinds/island';
import { type StageEvents, stageMessages } from './kinds/stage';

/**
 * Every kind of window whose page talks to the application process. A single entry defines a kind: the build takes its
 * page and bridge script from here, `door.ts` accepts only these messages from its pages, `sendTo` sends them only its
 * events, and they get no other permissions. Bridge scripts may import only types from this file.
 */
export const windowKinds = {
  /** The whole chat interface. */
  main: {
    page: 'index.html',
    bridge: 'main',
    requests,
    messages: { ...messages, ...mainMessages },
    events: {} as Events,
    permissions: ['clipboard-sanitized-write', 'microphone'],
  },
  /** A running voice call. The main page opens this window, renders its content and runs the call itself. */
  call: {
    page: 'call.html',
    bridge: 'main',
    requests,
    messages,
    events: {} as Pick<Events, 'bolm:voice-event'>,
    permissions: ['clipboard-sanitized-write'],
  },
  /** At the top of the screen: the agents that work on this computer, and the buttons that stop them. */
  capsule: {
    page: 'capsule.html',
    bridge: 'capsule',
    requests: {},
    messages: capsuleMessages,
    events: {} as CapsuleEvents,
    permissions: [],
  },
  /** Over the whole display: agents' hints, cards and questions. */
  stage: {
    page: 'stage.html',
    bridge: 'stage',
    requests: {},
    messages: stageMessages,
    events: {} as StageEvents,
    permissions: [],
  },
  /** At the notch or in the corner: working agents, approvals, push-to-talk and notes. */
  island: {
    page: 'island.html',
    bridge: 'island',
    requests: {},
    messages: islandMessages,
    events: {} as IslandEvents,
    permissions: ['microphone'],
  },
  /** Agents' own pointers; one window per display. */
  cursors: {
    page: 'cursors.html',
    bridge: 'cursors',
    requests: {},
    messages: cursorsMessages,
    events: {} as CursorsEvents,
    permissions: [],
  },
  /** Push-to-talk at the screen's edge. */
  cat: {
    page: 'cat.html',
    bridge: 'cat',
    requests: {},
    messages: catMessages,
    events: {} as CatEvents,
    permissions: ['microphone'],
  },
} satisfies Record<string, Contract>;

interface Contract {
  /** An HTML file beside that of the main page. */
  page: string;
  /** Name of a script in `src/bridges`. */
  bridge: string;
  requests: Record<string, { schema: z.ZodType }>;
  messages: Record<string, { schema: z.ZodType }>;
  /** Used only for its type: channels with their arguments. */
  events: object;
  permissions: readonly PagePermission[];
}

/** Permissions that a page can have. `microphone` doesn't include the camera. */
export type PagePermission = 'clipboard-sanitized-write' | 'microphone';

export type WindowKind = keyof typeof windowKinds;
export type EventsOf<Kind extends WindowKind> = (typeof windowKinds)[Kind]['events'];

/** Combines one field of all contracts. This is an intersection, because several window kinds may share a channel. */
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
