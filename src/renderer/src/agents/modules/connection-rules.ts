/*
 * Turns the modules stored for an agent into a draft of the person's choices, and derives from a
 * module what the pages show about it. connectionDraftOf builds the draft, and toggleSorted
 * changes one name in one of its sorted lists. connectionState sorts a module into one of five
 * states, which moduleConnectionSummary words as a short text. Apart from translating, the
 * functions here just compute from their arguments and change none of the lists passed in.
 */
import type { AgentModule } from '@/lib/records/modules';
import { translate } from '@/lib/texts/translate';
import '@/modules/texts';
import './texts';

/** The person's choices for one module of an agent. The lists are sorted, so that equal choices compare as equal. */
export interface ModuleConnectionDraft {
  enabled: boolean;
  events: string[];
  polling: string[];
  blocked: string[];
}

export type ConnectionDraft = Record<string, ModuleConnectionDraft>;

/**
 * Sorting in place is harmless here, because filter and map have already made a new array and the
 * module's own list keeps its order.
 */
const subscribed = (list: AgentModule['events']) =>
  list
    .filter((event) => event.subscribed)
    .map((event) => event.event_type)
    .sort();

export const connectionDraftOf = (modules: readonly AgentModule[]): ConnectionDraft =>
  Object.fromEntries(
    modules.map(({ module_name, enabled, events, polling, tools }) => [
      module_name,
      {
        enabled,
        events: subscribed(events),
        polling: subscribed(polling),
        blocked: tools
          .filter((tool) => tool.blocked)
          .map((tool) => tool.name)
          .sort(),
      },
    ]),
  );

/**
 * Taking the item out first means that switching on a name twice doesn't duplicate it. For
 * example, ['a', 'c'] with 'b' on gives ['a', 'b', 'c']. Switching off needs no sort, as long as
 * the list came in sorted.
 */
export const toggleSorted = (list: readonly string[], item: string, on: boolean): string[] => {
  const others = list.filter((each) => each !== item);
  return on ? [...others, item].sort() : others;
};

type ConnectionState = 'ok' | 'error' | 'down' | 'disconnected' | 'inactive';

/**
 * The order of the checks decides. With `connected` and `available` both false, an MCP server is
 * 'disconnected', but another module is 'down'. Only an explicit false counts for `org_active` and
 * `available`, so a missing value doesn't make a module inactive or down.
 */
export function connectionState(module: AgentModule): ConnectionState {
  const isServer = module.kind === 'mcp';
  if (!isServer && module.org_active === false) return 'inactive';
  if (isServer && !module.connected) return 'disconnected';
  if (module.available === false) return 'down';
  if (!module.connected) return 'disconnected';
  return module.check_error ? 'error' : 'ok';
}

/**
 * Accepts incomplete modules: a missing `connected` counts as not connected, while a truthy
 * `status_unknown` rules the hint out.
 */
export const moduleNeedsConnect = ({
  kind,
  status_unknown,
  org_active,
  connected,
}: Partial<AgentModule>): boolean =>
  kind !== 'mcp' && !status_unknown && (org_active === false || !connected);

/** Returns a short text about the state of an agent's module; `err` is true if it doesn't work. */
export function moduleConnectionSummary(
  module: AgentModule,
  { events, polling }: ModuleConnectionDraft,
): { text: string; err: boolean } {
  const n = events.length + polling.length;
  switch (connectionState(module)) {
    case 'error':
      return { text: `${translate('modmgr.status.error')} · ${module.check_error}`, err: true };
    case 'down':
      return { text: module.unavailable_reason || translate('mods.unavailable'), err: true };
    case 'disconnected':
      return { text: translate('mods.notConnected'), err: true };
    case 'inactive':
      return { text: translate('modmgr.inactiveTile'), err: false };
    case 'ok':
      if (n === 0) return { text: translate('mods.sumToolsOnly'), err: false };
      return { text: translate('mods.sumEvents', { n }), err: false };
  }
}

/**
 * Captures the one character after the verb, so a bare `get` doesn't match. The `i` flag hides its
 * case, which is why isReadTool tests it separately: `listUsers` yields 'U' and passes, `getter`
 * yields 't' and fails.
 */
const READ_VERB =
  /^(?:get|list|search|read|fetch|find|query|describe|lookup|view|show|count|check)(?<next>.)/i;

/** Guesses from a tool's name whether it only reads: `get_issue`, `listUsers` and `GET-ISSUE` do, `getter` doesn't. */
export const isReadTool = (name: string): boolean =>
  /[_\-A-Z]/.test(READ_VERB.exec(name)?.groups?.next ?? '');
