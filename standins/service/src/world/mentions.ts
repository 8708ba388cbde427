import type { ChannelRow } from './types';
import type { World } from './world';

const MENTION = /(?<![\p{L}\d_-])@([\p{L}\d-]+)/gu;

/** Returns the ids of the people and agents that a text mentions with "@", in order. */
export function mentionsIn(world: World, channel: ChannelRow, text: string): string[] {
  const handles = [...text.matchAll(MENTION)].map((found) => found[1]!.toLowerCase());
  const ids = handles.flatMap((handle) => {
    const agent = [...world.agents.values()].find(
      (one) =>
        one.slug === handle &&
        one.org_id === channel.org_id &&
        world.isHome(one, channel.owner_id, channel.org_id),
    );
    if (agent) return [agent.id];
    const user = [...world.users.values()].find(
      (one) => one.handle === handle && world.canSee(one.id, channel),
    );
    return user ? [user.id] : [];
  });
  return [...new Set(ids)];
}
