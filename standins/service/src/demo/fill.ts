/*
 * Fills an empty world with the demo's people, organisations, agents, channels, conversations and
 * invitations. `fillDemo` sets the order: first the records that others look up by id, then the
 * scenes, which `Story` turns into messages with files and agent runs, and then the additions that
 * build on those messages. Read marks follow once the conversations exist. Times are calculated
 * back from the current moment, so the demo looks recent whenever it starts.
 */
import { isRecord } from 'bolm-ui/fields';
import type { Attachment, ChannelMember, MessageMeta } from '@/lib/records/messages';
import { addStep, startRun } from '../agents/run';
import { storeFile } from '../world/files';
import { mentionsIn } from '../world/mentions';
import type { ChannelRow, Message, User } from '../world/types';
import type { ReadState } from '../world/unread';
import type { World } from '../world/world';
import { addAgentRuns } from './agent-runs';
import { agents } from './agents';
import { boardScenes } from './board-scenes';
import { cardScenes } from './card-scenes';
import { type ChannelSeed, clubChannels, directs, workshopChannels } from './channels';
import { clubScenes } from './club-scenes';
import { lampModel } from './files/glb';
import { pdf } from './files/pdf';
import { lampPicture, riverPicture } from './files/png';
import { addGuide } from './guide';
import { addMailboxes } from './mailboxes';
import { demoMemories, demoRevisions } from './memories';
import { orgs, people } from './people';
import { addPictures } from './pictures';
import type { Prop, Scene, ScriptLine } from './script';
import { stockLog } from './stock-log';
import { threadScenes } from './thread-scenes';
import { addTimes } from './times';
import { workshopScenes } from './workshop-scenes';

const MINUTE = 60_000;
const DAYS_OF_STOCK_LOG = 75;

/**
 * `make` is a function so that a file is generated only when a line first uses it. The type
 * requires an entry for each `Prop`.
 */
const PROPS: Record<Prop, { name: string; mime: string; make: () => Uint8Array }> = {
  'lamp-picture': { name: 'strandlaterne.png', mime: 'image/png', make: lampPicture },
  'river-picture': { name: 'six-in-the-morning.png', mime: 'image/png', make: riverPicture },
  'lamp-model': { name: 'strandlaterne.glb', mime: 'model/gltf-binary', make: lampModel },
  offer: {
    name: 'Angebot Café Husum.pdf',
    mime: 'application/pdf',
    // The sum has to match the lines above it: 14 × 189 = 2,646, and less 8 % that is 2,434.32.
    make: () =>
      pdf('Angebot Nr. 1042', [
        'Nordlicht Leuchten, Kiel',
        '',
        '14 x Strandlaterne, Messing und Leinen      à 189,00 €',
        'Rabatt ab zehn Stück                                   8 %',
        'Lieferung mit eigenem Wagen                 inklusive',
        '',
        'Summe: 2.434,32 €',
        '',
        'Wir freuen uns auf helle Abende im Café.',
      ]),
  },
  programme: {
    name: 'Messe Stand 4B.pdf',
    mime: 'application/pdf',
    make: () =>
      pdf('Stand 4B', [
        'Aufbau: Vortag ab 15 Uhr',
        'Geöffnet: 10 bis 18 Uhr',
        'Abbau: letzter Tag ab 18:30 Uhr',
      ]),
  },
  stock: {
    name: 'bestand.csv',
    mime: 'text/csv',
    make: () =>
      Buffer.from(
        'Teil;Regal;Bestand\nMessingrohr 12 mm;A1;34\nLeinen natur;B2;18\nFassung E27;C1;120\nErsatzschirm;C2;3\n',
      ),
  },
};

/** Caches generated files, because drawing takes a moment and tests start many services. */
const made = new Map<Prop, Uint8Array>();

/**
 * A number means minutes before now. A pair means days ago and a time of day in the server's time
 * zone, so [2, '09:30'] is half past nine on the day before yesterday. `setDate` also handles the
 * change of month.
 */
function startOf(at: Scene['at']): number {
  if (typeof at === 'number') return Date.now() - at * MINUTE;
  const [days, time] = at;
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  const day = new Date();
  day.setDate(day.getDate() - days);
  day.setHours(hours, minutes, 0, 0);
  return day.getTime();
}

/**
 * Turns scenes into stored messages. All scenes should go through one instance, because `tick`
 * counts on from scene to scene.
 */
class Story {
  /** Added to the time of each message in ms, so that no two messages have the same time. */
  private tick = 0;

  constructor(private readonly world: World) {}

  /**
   * Scripts name authors without a prefix. Agents are tried first, so a handle that an agent and a
   * person share means the agent. `null` is passed on as it is.
   */
  private author(by: string | null): Message['author'] {
    return this.world.author(by && (this.world.agents.has(`a_${by}`) ? `a_${by}` : `u_${by}`));
  }

  private files(line: ScriptLine, channel: ChannelRow, ownerId: string): Attachment[] {
    return (line.files ?? []).map((key) => {
      const { name, mime, make } = PROPS[key];
      // The same bytes are handed out for later uses, also in other worlds of this process, so
      // they must not be changed in place.
      const bytes = made.get(key) ?? make();
      made.set(key, bytes);
      return storeFile(this.world, { channelId: channel.id, ownerId, name, mime, bytes });
    });
  }

  /**
   * Creates the finished run behind an agent's message and returns the fields that link the
   * message to it. The times are counted backwards from the message, so the run ends when the
   * message appears.
   */
  private run(
    line: ScriptLine,
    channel: ChannelRow,
    agentId: string,
    root: string | null,
    at: number,
  ): MessageMeta {
    const work = line.work ?? [];
    // One unit is four seconds. With one entry in `work`, `length` is 3: the run starts 16 s
    // before the message, the thought follows at 12 s, the tool starts at 8 s and ends at 4 s.
    const time = (back: number) => new Date(at - back * 4_000).toISOString();
    const length = work.length * 2 + 1;
    const run = startRun(this.world, {
      agentId,
      channelId: channel.id,
      threadRootId: root,
      at: time(length + 1),
    });
    const de = this.world.agents.get(agentId)?.lang === 'de';
    addStep(run, time(length), { kind: 'thought', text: de ? 'Ich sehe kurz nach.' : 'Let me have a look.' });
    for (const [i, [title, text]] of work.entries()) {
      const tool = 'workspace';
      // Each entry takes two units, one for the start and one for the end, and the last one ends
      // one unit before the message.
      addStep(run, time(length - 1 - i * 2), { kind: 'tool_start', tool, title });
      addStep(run, time(length - 2 - i * 2), { kind: 'tool_end', tool, ok: true, text });
    }
    Object.assign(run, {
      status: 'completed',
      finished_at: new Date(at).toISOString(),
      posted: [{ channel_id: channel.id }],
    });
    // The run begins its own chain, so the chain has the run's id and the hop is 0.
    return { run_id: run.run_id, chain_id: run.run_id, hop: 0 };
  }

  /**
   * Stores one line as a message. Files and the run come first, because the message contains their
   * ids.
   */
  private tell(line: ScriptLine, channel: ChannelRow, root: string | null, at: number): Message {
    // Wraps at 1000, so the addition stays below one second and can't swap lines that are at least
    // a second apart.
    this.tick = (this.tick + 1) % 1000;
    const author = this.author(line.by);
    // Files need an owner, so the channel's owner steps in when the author has no id.
    const attachments = this.files(line, channel, author.id ?? channel.owner_id);
    // An empty `work` list also creates a run, with just the opening thought. Without `work` there
    // is none.
    const run = line.work && author.id ? this.run(line, channel, author.id, root, at) : {};
    const meta = { ...line.meta, ...run };
    // The script can't know the id and size of a generated file, so they are filled in here from
    // the first attachment.
    if (isRecord(meta.device_file) && attachments[0]) {
      const { id, size, mime } = attachments[0];
      meta.device_file = { ...meta.device_file, attachment_id: id, size, mime };
    }
    const message: Message = {
      id: this.world.messageId(),
      channel_id: channel.id,
      thread_root_id: root,
      author,
      content: line.text,
      created_at: new Date(at + this.tick).toISOString(),
      edited_at: null,
      mentions: mentionsIn(this.world, channel, line.text),
      attachments,
      reply_count: 0,
      meta: Object.keys(meta).length ? meta : null,
    };
    // The files were stored before the message had an id, so they are linked to it now.
    for (const { id } of attachments) this.world.files.get(id)!.message_id = message.id;
    this.world.insert(message);
    return message;
  }

  /**
   * Plays a scene from top to bottom, including its threads. An unknown channel throws, so a
   * typing error in a script is noticed at once.
   */
  play(scene: Scene) {
    const channel = this.world.channels.get(scene.channel);
    if (!channel) throw new Error(`No channel ${scene.channel}`);
    let at = startOf(scene.at);
    for (const [i, line] of scene.lines.entries()) {
      // The first line is at the start of the scene, and later ones follow after three minutes
      // unless they say otherwise.
      if (i > 0) at += (line.after ?? 3) * MINUTE;
      const message = this.tell(line, channel, null, at);
      // A thread has its own clock and doesn't delay the main conversation. After a line at 10:00,
      // two replies come at 10:03 and 10:06, and the next line is also at 10:03. Messages may
      // therefore be inserted out of order.
      let replyAt = at;
      for (const reply of line.thread ?? []) {
        replyAt += (reply.after ?? 3) * MINUTE;
        this.tell(reply, channel, message.id, replyAt);
      }
    }
  }
}

/**
 * Puts all members of the organisation into each of its channels, but of the agents just those
 * that the seed names. The organisation must already exist.
 */
function addChannels(world: World, orgId: string, seeds: ChannelSeed[]) {
  const org = world.orgs.get(orgId)!;
  const [owner = ''] = [...org.members].find(([, role]) => role === 'owner') ?? [];
  const crew: ChannelMember[] = [...org.members.keys()].map((id) => ({ type: 'user', id }));
  for (const { id, name, topic, agents: slugs } of seeds) {
    const members = [...crew, ...slugs.map((slug) => ({ type: 'agent' as const, id: `a_${slug}` }))];
    world.channels.set(id, { id, kind: 'channel', name, topic, members, org_id: orgId, owner_id: owner });
  }
}

/**
 * Adds the direct conversations. Users and agents must be in the world already, because they
 * decide what a handle means.
 */
function addDirects(world: World) {
  for (const [id, org_id, handles] of directs) {
    const members = handles.map((handle): ChannelMember => {
      const isPerson = world.users.has(`u_${handle}`);
      return isPerson ? { type: 'user', id: `u_${handle}` } : { type: 'agent', id: `a_${handle}` };
    });
    // The second handle must belong to an agent, whose name becomes the name of the conversation.
    const partner = world.agents.get(members[1]!.id)!;
    // When two agents talk to each other, there is no person to own the conversation, so the
    // second agent's owner does.
    const owner_id = members[0]!.type === 'user' ? members[0]!.id : partner.owner_id;
    world.channels.set(id, { id, kind: 'dm', name: partner.name, topic: null, members, org_id, owner_id });
  }
}

/** Adds a failed run, so that the list of failed runs isn't empty. */
function addFailedRun(world: World) {
  const messages = world.messages.get('technik') ?? [];
  // Needs the played scenes. Without a message that mentions this agent, no run is added.
  const prompt = messages.find((message) => message.mentions?.includes('a_otto'));
  if (!prompt) return;
  const run = startRun(world, {
    agentId: 'a_otto',
    channelId: 'technik',
    threadRootId: null,
    promptId: prompt.id,
    at: prompt.created_at,
  });
  // Gives the run a fixed id that stays the same at each start. The old entry must go before
  // `run_id` changes, because it is stored under the old id, and the run is put back at the end.
  world.runs.delete(run.run_id);
  run.run_id = 'run_printer';
  run.chain_id = 'run_printer';
  const after = (seconds: number) => new Date(Date.parse(prompt.created_at) + seconds * 1000).toISOString();
  addStep(run, after(4), {
    kind: 'thought',
    text: 'Der Drucker meldet sich, versteht aber die Schriftart nicht.',
  });
  addStep(run, after(9), { kind: 'tool_start', tool: 'shell', title: 'Druckertreiber prüfen' });
  // The tool starts after 9 s and ends after 160 s, which fits the timeout of 150 s in the text.
  addStep(run, after(160), {
    kind: 'tool_end',
    tool: 'shell',
    ok: false,
    text: 'Zeitüberschreitung nach 150 s',
  });
  Object.assign(run, { status: 'failed', error: 'timeout', finished_at: after(161) });
  world.runs.set(run.run_id, run);
}

/** Marks everything as read that is older than two and a half hours. */
function markOldRead(world: World, reads: ReadState, users: User[]) {
  const line = new Date(Date.now() - 150 * MINUTE).toISOString();
  for (const user of users) {
    for (const channel of world.channels.values()) {
      // Leaves out channels that the user can't see, so no read marks arise for them.
      if (!world.canSee(user.id, channel)) continue;
      reads.setRead(user.id, channel.id, null, line);
      for (const message of world.messages.get(channel.id) ?? []) {
        // Threads have their own read mark, under the id of their first message, so the mark for
        // the channel isn't enough.
        if (message.reply_count) reads.setRead(user.id, channel.id, message.id, line);
      }
    }
  }
}

/**
 * Expects a world without this data. The order of the steps matters: channels read the members of
 * the organisations, direct conversations look up users and agents, and scenes need their
 * channels.
 */
export function fillDemo(world: World, reads: ReadState) {
  for (const person of people) {
    // The sets and lists are copied because the seed data is shared by all worlds in the process.
    // Otherwise, a passkey added in one would also appear in the others.
    world.users.set(person.id, {
      ...person,
      settings: {},
      recoveryCodes: new Set(person.recoveryCodes),
      passkeys: [...person.passkeys],
      exports: [],
    });
  }
  for (const org of orgs) world.orgs.set(org.id, { ...org, members: new Map(org.members) });
  for (const agent of agents) world.agents.set(agent.id, structuredClone(agent));
  addChannels(world, 'org_nordlicht', workshopChannels);
  addChannels(world, 'org_riverside', clubChannels);
  for (const [org, entries] of Object.entries(demoMemories))
    world.memories.set(org, structuredClone(entries));
  // Copies just the list. The revisions in it are shared and must not be changed in place.
  for (const [id, revisions] of Object.entries(demoRevisions)) world.revisions.set(id, [...revisions]);
  addDirects(world);

  const story = new Story(world);
  const scenes = [...workshopScenes, ...threadScenes, ...clubScenes, ...cardScenes, ...boardScenes];
  for (const scene of [...stockLog(DAYS_OF_STOCK_LOG), ...scenes]) story.play(scene);
  addPictures(world);
  // Has to come after the scenes, because it looks for its prompt in their messages.
  addFailedRun(world);
  addTimes(world);
  addAgentRuns(world);
  addMailboxes(world);

  // Thirty days ago plus `n` ms, so that the greetings differ in time.
  const lastMonth = (n: number) => new Date(Date.now() - 30 * 24 * 60 * MINUTE + n).toISOString();
  for (const [n, org] of orgs.entries()) {
    const [owner = ''] = [...org.members].find(([, role]) => role === 'owner') ?? [];
    // `addGuide` returns the object that it stored, so setting the field here changes the agent in
    // the world.
    addGuide(world, { org_id: org.id, owner_id: owner }, org.lang, lastMonth(n)).setup_done = true;
  }
  for (const [n, person] of people.entries()) {
    const lang = person.currentOrg === 'org_riverside' ? 'en' : 'de';
    // Without an organisation, this guide belongs to the person alone. Adding 10 keeps the times
    // apart from those of the organisations, as long as there are at most ten of them.
    const guide = addGuide(world, { org_id: null, owner_id: person.id }, lang, lastMonth(n + 10));
    guide.setup_done = person.handle === 'mira';
  }
  // Goes through the channels and messages that exist at this point, so whatever is added later
  // gets no read mark.
  markOldRead(world, reads, [...world.users.values()]);

  const inDays = (days: number) => new Date(Date.now() + days * 24 * 60 * MINUTE).toISOString();
  // The key differs from the `id` here, while the invitations below use the same value for both.
  world.invitations.set('demo-invitation', {
    id: 'inv_hannah',
    org_id: 'org_riverside',
    email: 'hannah@example.com',
    invited_by: 'Sofia Marino',
    role: 'member',
    status: 'pending',
    expires_at: inDays(7),
  });
  // Negative days lie in the past, so the second invitation has expired but still has the status
  // `pending`.
  for (const [email, role, days] of [
    ['klara.weiss@example.com', 'member', 5],
    ['buero@lampenladen-husum.example', 'admin', -2],
  ] as const) {
    const id = `inv_${email}`;
    const expires_at = inDays(days);
    world.invitations.set(id, {
      id,
      org_id: 'org_nordlicht',
      email,
      invited_by: 'Mira Albrecht',
      role,
      status: 'pending',
      expires_at,
    });
  }
}
