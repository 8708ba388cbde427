/*
 * Creates a guide agent together with a direct conversation and its first message. The agent and
 * the channel take their organisation and owner from the same `home`, so the two can't differ. The
 * agent is stored first, then the channel, and then the greeting, which refers to both.
 */
import type { AgentRow, ChannelRow, Home, Lang } from '../world/types';
import type { World } from '../world/world';

/** Adds the guide to a context, with a conversation in which it greets the context's owner. */
export function addGuide(world: World, home: Home, lang: Lang, at = world.now()): AgentRow {
  const id = world.id('guide');
  const guide: AgentRow = {
    id,
    name: 'Zavi',
    slug: 'zavi',
    kind: 'guide',
    job: lang === 'de' ? 'Richtet deine Bolm mit dir ein' : 'Sets up your bolm with you',
    is_active: true,
    setup_done: false,
    runtime: 'zavi',
    status: { state: 'idle', current_activity: null },
    triggers: [],
    mailboxes: [],
    lang,
    ...home,
  };
  world.agents.set(id, guide);
  // The owner and the guide are the two members, and `home` supplies the owner here as well as for
  // the agent.
  const channel: ChannelRow = {
    id: world.id('ch'),
    kind: 'dm',
    name: 'Zavi',
    topic: null,
    members: [
      { type: 'user', id: home.owner_id },
      { type: 'agent', id },
    ],
    ...home,
  };
  world.channels.set(channel.id, channel);
  // `at` is the time of the greeting, which callers can set to an earlier moment so that it comes
  // before other messages.
  world.insert({
    id: world.messageId(),
    channel_id: channel.id,
    thread_root_id: null,
    author: { type: 'agent', id, name: 'Zavi' },
    content:
      lang === 'de'
        ? 'Hallo, ich bin **Zavi**. Sag mir, wobei du Hilfe brauchst, und ich schlage dir passende Agents vor. Es passiert nichts, bevor du zustimmst.'
        : 'Hi, I’m **Zavi**. Tell me what you need help with and I’ll suggest agents for it. Nothing happens before you agree.',
    created_at: at,
    mentions: [],
    attachments: [],
    reply_count: 0,
    meta: null,
  });
  return guide;
}
