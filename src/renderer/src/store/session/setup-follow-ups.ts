/*
 * Turns a change of a setup message into reloads of the workspace. `followSetup` compares the two
 * versions of the message and passes the resulting effects on, together with a check whether the
 * person may be moved. That check is a function because it is called only after the organisations
 * were reloaded, when the person may already be doing something else.
 */
import { isDialogOpen } from 'bolm-ui/open-layer';
import { emitPageEvent } from '@/lib/page-events';
import type { Message } from '@/lib/records/messages';
import type { SetupAction } from '@/lib/records/setup';
import { isWriting } from '@/lib/writing';
import { type SetupActionEffect, setupActionEffects } from '@/rules/setup-effects';
import { reloadAgents } from '@/store/agents/agents';
import { reloadChannels } from '@/store/conversations/channels';
import { isInChannel } from '@/store/conversations/jump-to-message';
import { setupActionFinished } from '@/store/sending/setup-actions';
import { isSetupActionMessage } from '../message-facts';
import { getState } from '../state';
import { reloadOrgs } from './org-list';
import { switchContext } from './orgs';

/**
 * Reloads what a setup step changed, or switches to a new organisation, which reloads everything. If `follows` returns
 * false, the person stays where they are and is only notified of the new organisation.
 */
export async function runSetupFollowUps(effects: SetupActionEffect[], follows = () => true): Promise<void> {
  const move = effects.find((effect) => effect.kind === 'switch_org');
  if (move) {
    await reloadOrgs();
    // Read after the reload, so that a switch made in the meantime counts and isn't repeated.
    const { contextOrgId, orgs } = getState();
    if (contextOrgId === move.orgId) return;
    if (follows()) return switchContext(move.orgId);
    const org = orgs.find(({ id }) => id === move.orgId);
    if (org) emitPageEvent('bolm-org-ready', org);
  }
  const reloads = { reload_orgs: reloadOrgs, reload_agents: reloadAgents, reload_channels: reloadChannels };
  // Also runs when the person wasn't moved, since the current context may still need its other
  // reloads. They start together and nobody waits for them.
  for (const { kind } of effects) if (kind !== 'switch_org') void reloads[kind]();
}

const setupActionOf = (message: Message | undefined): SetupAction | null =>
  message && isSetupActionMessage(message.author.type, message.meta)
    ? (message.meta as unknown as SetupAction)
    : null;

/** When a setup step has ended, reloads what it changed in the workspace. */
export function followSetup(previous: Message | undefined, message: Message): void {
  const action = setupActionOf(message);
  if (!action) return;
  const before = setupActionOf(previous);
  const effects = setupActionEffects(before, action);
  const reloads = effects.some((effect) => effect.kind === 'reload_agents');
  // A step can finish without an effect that reloads the agents. They are then reloaded anyway,
  // but never twice for one change.
  const missing = !reloads && setupActionFinished(before, action);
  const isBusy = () => getState().settingsOpen !== null || isDialogOpen() || isWriting();
  // Moves the person only if they are still in the channel of the setup step and aren't in the
  // settings, in a dialog or writing.
  const follows = () => isInChannel(message.channel_id) && !isBusy();
  void runSetupFollowUps(missing ? [...effects, { kind: 'reload_agents' }] : effects, follows);
}
