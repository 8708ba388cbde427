/*
 * Builds the sample attachments for replies: a stored CSV file and a mail draft. Both follow the
 * agent's own language, which can differ from the language detected in the question.
 */
import { storeFile } from '../world/files';
import type { AgentRow, ChannelRow } from '../world/types';
import type { World } from '../world/world';

/**
 * The German table separates its columns with semicolons because the comma is its decimal mark:
 * `14980,50` would otherwise split into two columns.
 */
const TABLE = {
  de: {
    name: 'zahlen.csv',
    text: 'Monat;Bestellungen;Umsatz\nOktober;118;14980,50\nNovember;164;21312,00\nDezember;201;26854,90\n',
  },
  en: {
    name: 'numbers.csv',
    text: 'month,sessions,rowers\nOctober,22,148\nNovember,18,121\nDecember,11,74\n',
  },
};

export function numbersFile(world: World, agent: AgentRow, channel: ChannelRow) {
  const { name, text } = TABLE[agent.lang];
  return storeFile(world, {
    channelId: channel.id,
    ownerId: agent.id,
    name,
    mime: 'text/csv',
    bytes: Buffer.from(text),
  });
}

/**
 * Stores nothing itself. Each call returns a new draft with its own id, and the worker puts it
 * into the message's `meta`, where it starts as `pending`.
 */
export function mailDraft(world: World, agent: AgentRow) {
  const de = agent.lang === 'de';
  return {
    id: world.id('draft'),
    kind: 'reply',
    from: `${agent.slug}@example.com`,
    from_name: agent.name,
    to: ['karin.holm@example.com'],
    cc: [],
    subject: de ? 'Re: Ersatzschirm für die Strandlaterne' : 'Re: Trial session on Saturday',
    text: de
      ? 'Guten Tag Frau Holm,\n\nden Ersatzschirm haben wir da. Er geht morgen früh an Sie raus, natürlich ohne Kosten.\n\nHerzliche Grüße aus der Werkstatt'
      : 'Hi Karin,\n\nyou’re very welcome on Saturday at nine. Bring something warm and dry socks; we have the rest.\n\nSee you at the boathouse!',
    status: 'pending',
    error: null,
    decided_at: null,
  };
}
