/** Addresses of the agents' pictures that the service's web site renders. */

/** Base address of the public web site, which also has the help and privacy pages. */
export const BOLM_SITE = 'https://zavi-bolm.example';
const AVATAR_VERSION = '1';

/** The built-in guide always has this look, whatever its record says. */
const BRAND_LOOK = { icon: 'critter:cat:zavi-bolm-iphone', avatar_color: '#c8f25f' } as const;

const AGENT_ID = /^[A-Za-z0-9_-]{1,64}$/;
const PICTURE_PATH = /^\/avatar\/[A-Za-z0-9_-]{1,64}\.png$/;
const PARAMETERS = new Set(['icon', 'color', 'v']);

type PicturedAgent = {
  id: string;
  kind?: string | null;
  icon?: string | null;
  avatar_color?: string | null;
};

export function agentAvatarUrl(agent: PicturedAgent | null | undefined, base = BOLM_SITE): string | null {
  if (!agent || typeof agent.id !== 'string' || !AGENT_ID.test(agent.id)) return null;
  const look = agent.kind === 'guide' ? BRAND_LOOK : agent;
  const query = new URLSearchParams();
  if (look.icon) query.set('icon', look.icon);
  if (look.avatar_color) query.set('color', look.avatar_color);
  query.set('v', AVATAR_VERSION);
  return `${base.replace(/\/+$/, '')}/avatar/${agent.id}.png?${query}`;
}

/** Returns the normalised address if it is an agent's picture on our own site, else null. */
export function allowedAvatarUrl(raw: unknown, base = BOLM_SITE): string | null {
  if (typeof raw !== 'string' || raw.length > 512 || !URL.canParse(raw) || !URL.canParse(base)) return null;
  const url = new URL(raw);
  const site = new URL(base);
  const ours =
    url.protocol === 'https:' &&
    site.protocol === 'https:' &&
    url.hostname === site.hostname &&
    !url.port &&
    !url.username &&
    !url.password &&
    !url.hash &&
    PICTURE_PATH.test(url.pathname) &&
    [...url.searchParams.keys()].every((name) => PARAMETERS.has(name));
  return ours ? url.href : null;
}

/** Returns an agent's picture, from the message or from the list of agents. People have none in notifications. */
export function notifyImageFor(
  author: { id?: string | null; image?: string | null } | null | undefined,
  agents: readonly PicturedAgent[],
): string | null {
  if (!author) return null;
  const own = allowedAvatarUrl(author.image);
  return own ?? agentAvatarUrl(agents.find((agent) => agent.id === author.id));
}
