/*
 * Stores the demo mailbox with its servers and also enters it in the fields of the agent that uses
 * it.
 */
import { mailboxFields } from '@/rules/mailboxes';
import type { World } from '../world/world';
import { presetFor } from './mail-providers';

/** Adds the shop's mailbox, which the agent Nora reads. */
export function addMailboxes(world: World) {
  const address = 'post@nordlicht.example';
  // `source` tells how the preset was found and isn't part of a mailbox, so it is left out.
  const { source: _, provider, ...servers } = presetFor(address);
  world.mailboxes.set('a_nora', [
    {
      ...servers,
      id: 'mailbox_post',
      address,
      display_name: 'Nordlicht Leuchten',
      username: address,
      send_mode: 'draft',
      state: 'ok',
      last_error: null,
      provider,
      password: 'demo',
    },
  ]);
  // The agent must already exist. The values have to match those stored above, because both
  // describe the same mailbox.
  Object.assign(
    world.agents.get('a_nora')!,
    mailboxFields({ mailboxes: [{ id: 'mailbox_post', address, state: 'ok', send_mode: 'draft' }] }),
  );
}
