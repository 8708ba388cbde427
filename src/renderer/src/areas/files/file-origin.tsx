/*
 * Works out who a file came from and where it was shared, and turns both into text and an avatar.
 * `fileOrigin` first reduces the file, the channels and the agents to a `FileOrigin`; the text
 * functions and components then read only that for the origin. Translation happens in this second
 * step, so the origin itself holds no translated phrases.
 */
import { Avatar } from 'bolm-ui/avatar';
import { Icon } from 'bolm-ui/icon';
import type { Agent } from '@/lib/records/agents';
import type { FileItem } from '@/lib/records/files';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { useKnownAgents } from '@/ui/known-agents';
import { useMyDisplayName } from '@/ui/people';

type Who =
  | { kind: 'me' }
  | { kind: 'zavi' }
  | { kind: 'agent'; id: string; name: string }
  | { kind: 'person'; name: string };

/**
 * `none` leads to an empty text, which callers use to leave the place out.
 */
type Where =
  | { kind: 'none' }
  | { kind: 'legacy'; title: string | null }
  | { kind: 'channel' | 'thread'; name: string }
  | { kind: 'dm' | 'dmThread'; agentId: string | null; name: string }
  | { kind: 'pair'; a: string; b: string };

export interface FileOrigin {
  who: Who;
  where: Where;
}

interface OriginContext {
  meId: string | undefined;
  channels: readonly Channel[];
  agents: ReadonlyMap<string, Agent>;
}

function whoOf({ author }: FileItem, { meId, agents }: OriginContext): Who {
  const { type, id, name } = author;
  if (type === 'zavi') return { kind: 'zavi' };
  // The current name of the agent goes before the one stored with the file, which remains for
  // agents that are no longer known.
  if (type === 'agent' && id) return { kind: 'agent', id, name: agents.get(id)?.name ?? name };
  // A user without an id counts as the person themselves. While the profile isn't loaded, `meId`
  // is undefined, so a user with an id is shown by name.
  if (type === 'user' && (!id || id === meId)) return { kind: 'me' };
  return { kind: 'person', name };
}

function whereOf({ source, legacy, place }: FileItem, { channels, agents }: OriginContext): Where {
  if (source === 'legacy') return { kind: 'legacy', title: legacy?.session_title ?? null };
  if (!place) return { kind: 'none' };
  const channel = channels.find(({ id }) => id === place.channel_id);
  const inThread = Boolean(place.thread_root_id);
  // The channel in the store is preferred, and the place stored with the file fills in if it isn't
  // there.
  if ((channel?.kind ?? place.kind) === 'channel') {
    return { kind: inThread ? 'thread' : 'channel', name: channel?.name ?? place.name };
  }
  // For an unknown channel this is empty, which ends in a direct message with no agent id and the
  // stored name.
  const members = channel?.members ?? [];
  const nameOf = (id: string | undefined) => agents.get(id ?? '')?.name;
  const [first, second] = members.filter(({ type }) => type === 'agent');
  // Two agents with no user among the members are a pair. With members user, agent `a` and agent
  // `b`, it is a direct message named after `a` instead.
  if (second && !members.some(({ type }) => type === 'user')) {
    return { kind: 'pair', a: nameOf(first?.id) ?? '?', b: nameOf(second.id) ?? '?' };
  }
  return {
    kind: inThread ? 'dmThread' : 'dm',
    agentId: first?.id ?? null,
    name: nameOf(first?.id) ?? place.name,
  };
}

export const fileOrigin = (file: FileItem, context: OriginContext): FileOrigin => ({
  who: whoOf(file, context),
  where: whereOf(file, context),
});

/**
 * Returns a function rather than an origin, so a list can call the hook once and use the result
 * for many files.
 */
export function useFileOrigin(): (file: FileItem) => FileOrigin {
  const meId = useStore((state) => state.profile?.user.id);
  const channels = useStore((state) => state.channels);
  const agents = useKnownAgents().byId;
  return (file) => fileOrigin(file, { meId, channels, agents });
}

export function whoText({ who }: FileOrigin): string {
  if (who.kind === 'me') return translate('files.you');
  return who.kind === 'zavi' ? translate('files.zavi') : who.name;
}

/**
 * The switch covers each kind of `Where`, so a new kind needs a case here to have a text.
 */
export function whereText({ where }: FileOrigin): string {
  switch (where.kind) {
    case 'none':
      return '';
    case 'legacy':
      return where.title
        ? translate('files.inLegacy', { title: where.title })
        : translate('files.inLegacyUntitled');
    case 'channel':
      return translate('files.inChannel', { name: where.name });
    case 'thread':
      return translate('files.inThread', { name: where.name });
    case 'dm':
      return translate('files.inDm', { name: where.name });
    case 'dmThread':
      return translate('files.inDmThread', { name: where.name });
    case 'pair':
      return translate('files.inPair', { a: where.a, b: where.b });
  }
}

export function OriginAvatar({ origin: { who }, size }: { origin: FileOrigin; size: number }) {
  const myName = useMyDisplayName();
  if (who.kind === 'agent') return <AgentAvatar agentId={who.id} size={size} still />;
  if (who.kind === 'zavi') {
    return (
      <Avatar size={size} shape="circle" fallback={<Icon name="sparkle" size={Math.round(size * 0.6)} />} />
    );
  }
  // Only `me` and `person` are left here. A name of nothing but spaces is trimmed to an empty
  // string, and the avatar then shows a dot.
  const name = who.kind === 'me' ? myName : who.name;
  return (
    <Avatar size={size} look="person" shape="circle" fallback={name.trim().charAt(0).toUpperCase() || '·'} />
  );
}

export const AuthorChip = ({ origin }: { origin: FileOrigin }) => (
  <span className="file-author">
    <OriginAvatar origin={origin} size={14} />
    <b>{whoText(origin)}</b>
    {whereText(origin) && ` · ${whereText(origin)}`}
  </span>
);
