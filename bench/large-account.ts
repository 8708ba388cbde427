/*
 * Fills the demo's organisation with people, agents, channels, messages, files, memories and cards
 * by writing straight into the service's stores. Each record is a copy of an existing one with
 * some fields replaced, so the demo data must contain the templates. Names, links and dates follow
 * from running numbers, so two runs differ only in what depends on the present time and in ids
 * that the service assigns. Agents and channels come before the messages and cards that refer to
 * them.
 */
import type { RunningService } from 'service-standin/service';

const ORG = 'org_nordlicht';
const PEOPLE = 400;
const AGENTS = 100;
const CHANNELS = 500;
const THREADS_EACH = 6;
const FILES_EACH = 10;
const MEMORIES = 3000;
const CARDS = 2000;
const OPEN_CARDS = 800;

const TYPES = ['user', 'feedback', 'project', 'reference'];
/**
 * Confidence and type are both chosen by `n % 4`, so they go in fixed pairs: entry 3 is a
 * `reference` with `intuition`. Half of the entries are `confirmed`.
 */
const CONFIDENCES = ['confirmed', 'confirmed', 'inferred', 'intuition'];
const WORDS = ['Laterne', 'Rechnung', 'Messestand', 'Versand', 'Leinen', 'Angebot', 'Werkbank', 'Katalog'];

const numbers = (count: number) => Array.from({ length: count }, (_, n) => n);
const wordAt = (n: number) => WORDS[n % WORDS.length]!;
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

/** Adds three years of data to the demo's organisation. Call this before anybody signs in. */
export function growLarge({ state: world, service }: RunningService): void {
  const org = world.orgs.get(ORG)!;
  const person = world.users.get('u_tom')!;
  for (const n of numbers(PEOPLE)) {
    const [id, lastName] = [`u_many${n}`, `${wordAt(n)}mann ${n}`];
    // The spread copies only the top level, so nested objects stay shared with the template.
    world.users.set(id, {
      ...person,
      id,
      email: `${id}@example.com`,
      handle: id,
      firstName: 'Kim',
      lastName,
    });
    org.members.set(id, 'member');
  }
  const agent = world.agents.get('a_nora')!;
  for (const n of numbers(AGENTS))
    world.agents.set(`a_many${n}`, { ...agent, id: `a_many${n}`, slug: `many${n}`, name: `Agent ${n}` });
  const agentOf = (n: number) => `a_many${n % AGENTS}`;

  const model = world.channels.get('ideen')!;
  const rows = [...service.board.rows.values()];
  const fileModel = [...world.files.values()][0]!;
  // Returns the new id, because a reply needs the id of its root and a file record that of its
  // message.
  const write = (channel: string, author: string, at: string, content: string, root: string | null) => {
    const message = {
      id: world.messageId(),
      channel_id: channel,
      thread_root_id: root,
      author: world.author(author),
      content,
      created_at: at,
      edited_at: null,
      mentions: [],
      attachments: [],
      reply_count: 0,
      meta: null,
    };
    world.insert(message);
    return message.id;
  };
  for (const n of numbers(CHANNELS)) {
    const id = `many${n}`;
    world.channels.set(id, { ...model, id, name: `projekt-${n}` });
    for (const thread of numbers(THREADS_EACH)) {
      // Spreads three threads over each day. Channel 0 starts at 0 days ago, and the last thread
      // of channel 499 is 2999 / 3, or almost 1000, days old. The question is 0.1 days older than
      // its reply, so the order in a thread holds.
      const at = (n * THREADS_EACH + thread) / 3;
      const root = write(
        id,
        'u_mira',
        daysAgo(at + 0.1),
        `${wordAt(n)} Nummer ${thread}: wie weit sind wir?`,
        null,
      );
      write(id, agentOf(n), daysAgo(at), 'Die Hälfte ist geschafft, der Rest folgt bis Freitag.', root);
      // The read mark has the present time, which is later than the messages of the thread.
      service.reads.setRead('u_mira', id, root, daysAgo(0));
    }
    for (const file of numbers(FILES_EACH)) {
      const at = daysAgo((n * FILES_EACH + file) / 5);
      const name = `${wordAt(n + file)}-${n}-${file}.pdf`;
      const record = {
        ...fileModel.record,
        id: world.id('file'),
        kind: 'file',
        name,
        mime: 'application/pdf',
      };
      const message_id = write(id, agentOf(file), at, 'Hier ist die Datei.', null);
      world.files.set(record.id, { ...fileModel, record, channel_id: id, message_id });
    }
    service.reads.setRead('u_mira', id, null, daysAgo(0));
  }

  // The contents refer to other entries by this name. Entry 1 mentions number 7,
  // `katalog-notiz-7`. Because 7 and 3000 share no factor, each of the new entries is mentioned
  // exactly once.
  const nameOf = (n: number) => `${wordAt(n).toLowerCase()}-notiz-${n}`;
  const [entry] = world.memories.get(ORG)!;
  world.memories.get(ORG)!.push(
    ...numbers(MEMORIES).map((n) => ({
      ...entry!,
      id: `mem_many${n}`,
      name: nameOf(n),
      type: TYPES[n % 4]!,
      confidence: CONFIDENCES[n % 4]!,
      description: `Was bei ${wordAt(n)} Nummer ${n} zu beachten ist`,
      content: `Siehe ${nameOf((n * 7) % MEMORIES)}. Am Freitag ist das Lager zu, dann meldet sich niemand.`,
      origin: { type: 'agent' as const, agent_id: agentOf(n % 12) },
    })),
  );

  const card = rows.find(({ id }) => id === 'card_return')!;
  for (const n of numbers(CARDS)) {
    // Cards 0 to 799 are open and the other 1200 are done. Card `n` was updated `n / 2` days ago,
    // so the open ones are also the most recent.
    const state = n < OPEN_CARDS ? 'working' : 'done';
    const channel = `many${n % CHANNELS}`;
    service.board.rows.set(`card_many${n}`, {
      ...card,
      id: `card_many${n}`,
      title: `${wordAt(n)} ${n} für ${wordAt(n * 3 + 1)} vorbereiten`,
      state,
      stored_state: state,
      updated_at: daysAgo(n / 2),
      agent_ids: [agentOf(n)],
      place: {
        ...card.place,
        channel_id: channel,
        channel_name: `projekt-${n % CHANNELS}`,
        message_id: null,
      },
    });
  }
}
