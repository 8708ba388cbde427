/*
 * Derives what an action's card shows from the action itself: the button's label, the state with
 * its status line, and the sentence about the result. The functions return text keys instead of
 * texts and store nothing. Unknown types and states lead to a fallback or to null, not to an
 * error.
 */
import { textOf } from 'bolm-ui/fields';
import type { SetupAction } from '@/lib/records/setup';
import type { TextKey } from '@/lib/texts/translate';
import { setupActionSide } from '@/store/sending/setup-actions';

const BUTTONS: Record<string, TextKey> = {
  create_org: 'setupCard.do.create',
  create_agent: 'setupCard.do.create',
  create_channel: 'setupCard.do.create',
  change_agent: 'setupCard.do.apply',
  enable_privacy: 'setupCard.do.enable',
  connect_module: 'setupCard.do.connect',
  connect_runtime: 'setupCard.do.connect',
  connect_mailbox: 'setupCard.do.mailbox',
};

/**
 * The check for an own property matters because `type` can be any string: 'constructor' would
 * otherwise find an inherited function instead of a text key.
 */
export const setupActionButtonKey = (type: string): TextKey =>
  (Object.hasOwn(BUTTONS, type) && BUTTONS[type]) || 'setupCard.do.go';

interface SetupCardState {
  kind: 'pending' | 'running' | 'done' | 'dismissed' | 'failed';
  /** Whether the person can accept or dismiss the action. */
  actionable: boolean;
  status: TextKey;
}

/** Returns the state of an action's card. `own` tells whether the action is meant for this person. */
export function setupCardState(action: SetupAction, own: boolean): SetupCardState {
  const { state, result, opened_at } = action;
  switch (state) {
    case 'running':
    case 'done':
    case 'failed':
      // The state's name is also the end of the text key, so renaming one requires renaming the
      // other.
      return { kind: state, actionable: false, status: `setupCard.state.${state}` };
    case 'dismissed':
      return {
        kind: state,
        actionable: false,
        status: result?.replaced ? 'setupCard.state.replaced' : 'setupCard.state.dismissed',
      };
    // Any state not listed above counts as pending.
    default: {
      // `opened_at` only matters for actions on the client's side; for others the status stays
      // pending.
      const opened = opened_at && setupActionSide(action) === 'client';
      return {
        kind: 'pending',
        actionable: own,
        status: opened ? 'setupCard.state.opened' : 'setupCard.state.pending',
      };
    }
  }
}

/** Returns the text about the result of a finished action; null for an unknown type of action. */
export function setupActionDoneText(action: SetupAction): { key: TextKey; name?: string } | null {
  if (action.state !== 'done') return null;
  const { type, params = {}, result } = action;
  // The name in the result takes precedence over the requested one.
  const name = textOf(result?.name) || textOf(params.name);
  switch (type) {
    case 'create_org':
    case 'create_agent':
      return { key: `setupCard.done.${type}`, name };
    case 'create_channel':
      return { key: 'setupCard.done.create_channel', name: name.replace(/^#/, '') };
    case 'change_agent':
      // Doesn't use `name` from above, because the fallbacks differ: here they are `agent_name`
      // and then `agent`.
      return {
        key: 'setupCard.done.change_agent',
        name: textOf(result?.name) || textOf(params.agent_name) || textOf(params.agent),
      };
    case 'enable_privacy':
    case 'connect_module':
    case 'connect_mailbox':
    case 'connect_runtime':
      return { key: `setupCard.done.${type}` };
    default:
      return null;
  }
}
