/*
 * Turns a proposed setup action into the labelled rows that its card shows. The action's
 * parameters are loosely typed, so they are checked or converted before use. Rows are built as
 * arrays of one or no element, which lets the cases return or spread them and drops a row whose
 * value is empty. Names for ids come from functions that the caller supplies.
 */
import { isRecord, isText, textOf } from 'bolm-ui/fields';
import type { IconName } from 'bolm-ui/icon-names';
import type { SetupAction } from '@/lib/records/setup';
import { type TextKey, translate } from '@/lib/texts/translate';
import { stringList } from '@/store/sending/setup-actions';

/**
 * `key` is the label, still to be translated, while `value` is finished display text.
 */
export interface SetupFact {
  key: TextKey;
  value: string;
  icon: IconName;
  mono?: boolean;
}

/** Functions that return the display names for the ids in an action. */
interface SetupNames {
  module: (id: string) => string;
  runtime: (id: string) => string;
  /** `reference` is the agent's id or its name in mentions. Returns undefined if the workspace has no such agent. */
  agent: (reference: string) => string | undefined;
}

/** Joins names into a list such as "a, b and c". */
function joined(names: readonly string[]): string {
  // An empty list gives an empty string, which makes `fact` leave out the row. A single name needs
  // no joining word.
  if (names.length < 2) return names.join('');
  return `${names.slice(0, -1).join(', ')} ${translate('setupCard.and')} ${names.at(-1)}`;
}

/**
 * Removes one leading '#' before adding its own, so 'sales' and '#sales' both become '#sales'.
 */
const withHash = (channel: unknown) => `#${textOf(channel).replace(/^#/, '')}`;

const agentName = (reference: string, names: SetupNames) =>
  names.agent(reference) ?? reference.replace(/^@/, '');

/**
 * `mono` is added only when it is true; spreading `undefined` or `false` adds no property.
 */
const fact = (key: TextKey, value: string, icon: IconName, mono?: boolean): SetupFact[] =>
  value ? [{ key, value, icon, ...(mono && { mono }) }] : [];

/**
 * Gives at most one row for each change, in the given order. Entries that aren't records and
 * unknown operations are skipped, so one unfamiliar change doesn't hide the others.
 */
function setupChangeFacts(changes: unknown, names: Pick<SetupNames, 'module'>): SetupFact[] {
  if (!Array.isArray(changes)) return [];
  return changes.filter(isRecord).flatMap(({ op, channel, module, tool, event_type }) => {
    // These three texts are built for every change, whatever its operation, and each case picks
    // the one it needs. A tool 'send' of a module named 'Mail' reads 'send (Mail)', and its event
    // 'received' reads 'Mail: received'.
    const name = isText(module) ? names.module(module) : '';
    const ofModule = `${textOf(tool)} (${name})`;
    const event = `${name}: ${textOf(event_type)}`;
    switch (op) {
      case 'add_to_channel':
        return fact('setupCard.fact.addChannel', withHash(channel), 'hash', true);
      case 'remove_from_channel':
        return fact('setupCard.fact.removeChannel', withHash(channel), 'hash', true);
      case 'enable_module':
        return fact('setupCard.fact.moduleOn', name, 'link');
      case 'disable_module':
        return fact('setupCard.fact.moduleOff', name, 'link');
      case 'block_tool':
        return fact('setupCard.fact.blockTool', ofModule, 'edit');
      case 'allow_tool':
        return fact('setupCard.fact.allowTool', ofModule, 'edit');
      case 'enable_event':
        return fact('setupCard.fact.eventOn', event, 'bell');
      case 'disable_event':
        return fact('setupCard.fact.eventOff', event, 'bell');
      default:
        return [];
    }
  });
}

/**
 * Empty parts are filtered out first, so the colon appears only between a module and an event
 * type. Anything but a record gives an empty string, which the caller removes from its list.
 */
const eventName = (event: unknown, names: SetupNames): string =>
  isRecord(event)
    ? [textOf(event.module) && names.module(textOf(event.module)), textOf(event.event_type)]
        .filter(Boolean)
        .join(': ')
    : '';

/** Returns the rows of a card that show what its action would do. */
export function setupActionFacts({ type, params = {} }: SetupAction, names: SetupNames): SetupFact[] {
  const runtime = textOf(params.runtime);
  const module = textOf(params.module);
  // The id takes precedence. If it leads to no agent, the reference in `agent` is looked up, and
  // finally shown as it stands.
  const agent = names.agent(textOf(params.agent_id)) ?? agentName(textOf(params.agent), names);
  switch (type) {
    case 'create_agent': {
      const events = Array.isArray(params.events) ? params.events : [];
      // The runtime falls back to 'zavi' when none is given. The other rows disappear if their
      // lists are empty.
      return [
        ...fact('setupCard.fact.runtime', names.runtime(runtime || 'zavi'), 'bolt'),
        ...fact('setupCard.fact.modules', joined(stringList(params.modules).map(names.module)), 'link'),
        ...fact(
          'setupCard.fact.events',
          joined(events.map((event) => eventName(event, names)).filter(Boolean)),
          'bell',
        ),
        ...fact('setupCard.fact.channels', joined(stringList(params.channels).map(withHash)), 'hash', true),
      ];
    }
    case 'create_channel':
      return fact(
        'setupCard.fact.agents',
        joined(stringList(params.agents).map((each) => agentName(each, names))),
        'users',
      );
    case 'connect_module':
      // `&&` passes an empty id on as an empty value, so no name is looked up and no row appears.
      return fact('setupCard.fact.module', module && names.module(module), 'link');
    case 'connect_mailbox':
      return fact('setupCard.fact.agent', agent, 'mail');
    case 'connect_runtime':
      return fact('setupCard.fact.runtime', runtime && names.runtime(runtime), 'bolt');
    case 'change_agent':
      return [...fact('setupCard.fact.agent', agent, 'users'), ...setupChangeFacts(params.changes, names)];
    case 'enable_privacy':
      // These names are fixed and don't depend on the action's parameters.
      return fact(
        'setupCard.fact.turnsOn',
        joined([translate('setupCard.privacyMain'), translate('setupCard.privacyAuto')]),
        'sparkle',
      );
    default:
      return [];
  }
}
