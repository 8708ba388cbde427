import { randomBytes } from 'node:crypto';
import type { Reminder } from '@/lib/api/reminders';
import type { SshKey } from '@/lib/api/ssh-keys';
import type { MemoryEntry, MemoryRevision } from '@/lib/records/memories';
import type { MessageAuthor } from '@/lib/records/messages';
import { notFound } from '../http/errors';
import type {
  AgentRow,
  ChannelRow,
  FileRow,
  Home,
  Invitation,
  MailboxRow,
  Message,
  OrgRow,
  RunRow,
  User,
} from './types';

/** The service's data. It exists in memory only, so a restart restores the demo data. */
export class World {
  readonly users = new Map<string, User>();
  readonly orgs = new Map<string, OrgRow>();
  readonly agents = new Map<string, AgentRow>();
  readonly channels = new Map<string, ChannelRow>();
  /** Channel id → all its messages, replies included, oldest first. */
  readonly messages = new Map<string, Message[]>();
  readonly messageById = new Map<string, Message>();
  readonly files = new Map<string, FileRow>();
  readonly runs = new Map<string, RunRow>();
  /** Agent id → its reminders. */
  readonly reminders = new Map<string, Reminder[]>();
  readonly mailboxes = new Map<string, MailboxRow[]>();
  readonly sshKeys = new Map<string, SshKey>();
  /** Organisation id, or user id for a personal context → its memories. */
  readonly memories = new Map<string, MemoryEntry[]>();
  /** Memory id → its earlier versions, newest first. */
  readonly revisions = new Map<string, MemoryRevision[]>();
  /** Invitation token → invitation. */
  readonly invitations = new Map<string, Invitation>();
  /** User id → conversation → the time up to which it has been read. */
  readonly reads = new Map<string, Map<string, string>>();

  private lastTime = 0;
  private count = 0;

  id(prefix: string) {
    this.count += 1;
    return `${prefix}_${this.count.toString(36).padStart(5, '0')}`;
  }

  /** Returns an id like a UUID, because clients refuse to save the files of messages with other ids. */
  messageId() {
    this.count += 1;
    return `${this.count.toString(16).padStart(8, '0')}-0000-4000-8000-000000000000`;
  }

  secret() {
    return randomBytes(24).toString('base64url');
  }

  /** Returns the current time, but never the same twice: with equal times, paging would skip messages. */
  now(): string {
    this.lastTime = Math.max(Date.now(), this.lastTime + 1);
    return new Date(this.lastTime).toISOString();
  }

  userByEmail(email: string) {
    const wanted = email.trim().toLowerCase();
    return [...this.users.values()].find((user) => user.email === wanted) ?? null;
  }

  /** Returns a person or an agent as the author of a message. Null means the service itself. */
  author(id: string | null): MessageAuthor {
    if (id === null) return { type: 'system', id, name: null };
    const agent = this.agents.get(id);
    if (agent) return { type: 'agent', id, name: agent.name };
    const user = this.users.get(id);
    if (!user) throw notFound(`Nobody has the id ${id}`);
    return { type: 'user', id, name: `${user.firstName} ${user.lastName}`.trim() };
  }

  /** Whether a record belongs to the context in which the person is working. */
  isHome(home: Home, userId: string, org: string | null) {
    return home.org_id === org && (org !== null || home.owner_id === userId);
  }

  belongs(userId: string, org: string | null) {
    return org === null || (this.orgs.get(org)?.members.has(userId) ?? false);
  }

  canSee(userId: string, channel: ChannelRow) {
    if (!this.belongs(userId, channel.org_id)) return false;
    const people = channel.members.filter((member) => member.type === 'user');
    // A conversation between two agents is open to the whole organisation.
    if (people.length === 0) return channel.org_id !== null || channel.owner_id === userId;
    return people.some((member) => member.id === userId);
  }

  channel(id: string, userId: string): ChannelRow {
    const channel = this.channels.get(id);
    if (!channel || !this.canSee(userId, channel)) throw notFound('Channel not found');
    return channel;
  }

  agent(id: string, userId: string): AgentRow {
    const agent = this.agents.get(id);
    if (!agent || !this.belongs(userId, agent.org_id)) throw notFound('Agent not found');
    if (agent.org_id === null && agent.owner_id !== userId) throw notFound('Agent not found');
    return agent;
  }

  message(id: string, userId: string): Message {
    const message = this.messageById.get(id);
    if (!message) throw notFound('Message not found');
    this.channel(message.channel_id, userId);
    return message;
  }

  memoriesOf(userId: string, org: string | null): MemoryEntry[] {
    const shelf = org ?? userId;
    if (!this.memories.has(shelf)) this.memories.set(shelf, []);
    return this.memories.get(shelf)!;
  }

  channelsOf(userId: string, org: string | null) {
    return [...this.channels.values()].filter(
      (channel) => this.isHome(channel, userId, org) && this.canSee(userId, channel),
    );
  }

  agentsOf(userId: string, org: string | null) {
    return [...this.agents.values()].filter((agent) => this.isHome(agent, userId, org));
  }

  insert(message: Message) {
    const list = this.messages.get(message.channel_id) ?? [];
    this.messages.set(message.channel_id, list);
    let at = list.length;
    while (at > 0 && list[at - 1]!.created_at > message.created_at) at -= 1;
    list.splice(at, 0, message);
    this.messageById.set(message.id, message);
    const channel = this.channels.get(message.channel_id);
    if (channel && (channel.last_message_at ?? '') < message.created_at) {
      channel.last_message_at = message.created_at;
    }
    const root = message.thread_root_id ? this.messageById.get(message.thread_root_id) : undefined;
    if (root) {
      root.reply_count = (root.reply_count ?? 0) + 1;
      const { type, id } = message.author;
      if (type === 'agent' && id && !root.reply_agents?.includes(id)) {
        root.reply_agents = [...(root.reply_agents ?? []), id];
      }
    }
  }

  removeChannel(id: string) {
    for (const message of this.messages.get(id) ?? []) this.messageById.delete(message.id);
    this.messages.delete(id);
    this.channels.delete(id);
  }
}
