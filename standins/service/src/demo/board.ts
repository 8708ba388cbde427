/*
 * Describes the demo's cards in a compact form that `Board` expands into full rows. A seed names
 * its message by the opening words instead of an id, and `Board` searches the given channel for
 * them when it is created. The link therefore depends on the exact text of the scenes: if the
 * start of such a message is reworded, the seed must follow, or creating the board throws an
 * error. Organisation and owner aren't given here, since they come from the channel.
 */
import type { BoardState } from '@/lib/records/board';

export interface CardSeed {
  /**
   * Must be unique, because a second seed with the same id would replace the first in the board's
   * map. The ids of needs are built from it too, such as `card_teppich-0`.
   */
  id: string;
  /**
   * The channel's id, not its displayed name: `messe`, not `messe-frühjahr`. Direct conversations
   * work as well.
   */
  channel: string;
  /** The first words of the message to which the card belongs. If the message has a thread, the card opens that. */
  at: string;
  title: string;
  summary?: string;
  detail?: string;
  /**
   * The starting state. A waiting card shows as working once all its needs are answered.
   */
  state: BoardState;
  /**
   * Counts as `agent` if left out.
   */
  by?: 'agent' | 'user' | 'refresh' | 'rule';
  /** The minutes since the card was last updated. */
  ago: number;
  /**
   * Slugs without the prefix: `ida` becomes `a_ida`, which must match an id in the list of agents.
   */
  agents: string[];
  /**
   * This and `stale` count as false if left out.
   */
  running?: boolean;
  stale?: boolean;
  /** What agents need from the person. `at` contains the first words of the message that asks for it. */
  needs?: { agent: string; text: string; at?: string }[];
}

/**
 * The order here doesn't matter, because the board sorts by the time of the last update: the card
 * from 12 minutes ago comes before the one from 40. Two cards may name the same message, as both
 * in `werkstatt` do. A need with `at`, like the one about the carpet, disappears when that
 * message's question is answered. The one for Frau Holm's letter has no `at`, so it is linked to
 * no message.
 */
export const boardCards: CardSeed[] = [
  {
    id: 'card_teppich',
    channel: 'messe',
    at: 'Für den Stand fehlt',
    title: 'Teppich für den Messestand',
    summary: 'Ida hat drei Teppiche gefunden, die bis zum Aufbau da sind. Deine Wahl fehlt noch.',
    detail: '- Stand 4B misst 12 m²\n- Alle drei kosten unter 300 €\n- Bestellschluss ist in vier Tagen',
    state: 'waiting',
    by: 'agent',
    ago: 40,
    agents: ['ida', 'runa'],
    needs: [{ agent: 'ida', text: 'Welcher Teppich kommt auf den Stand?', at: 'Für den Stand fehlt' }],
  },
  {
    id: 'card_satz',
    channel: 'shop',
    at: 'Welcher Satz soll oben',
    title: 'Startseite der Strandlaterne: erster Satz',
    summary: 'Die Seite steht. Nur der Satz ganz oben ist noch offen.',
    state: 'waiting',
    by: 'rule',
    ago: 95,
    agents: ['ida'],
    needs: [
      { agent: 'ida', text: 'Welcher Satz soll oben auf der Seite stehen?', at: 'Welcher Satz soll oben' },
    ],
  },
  {
    id: 'card_holm',
    channel: 'kundenpost',
    at: 'Für Frau Holm habe ich',
    title: 'Ersatzschirm für Frau Holm',
    summary: 'Die Antwort ist geschrieben und wartet auf deine Freigabe.',
    detail: '• Schirm liegt in Regal C\n• Versand morgen früh, ohne Kosten',
    state: 'waiting',
    by: 'agent',
    ago: 190,
    agents: ['nora', 'mats'],
    needs: [{ agent: 'nora', text: 'Die Antwort an Frau Holm freigeben' }],
  },
  {
    id: 'card_husum',
    channel: 'kundenpost',
    at: 'Über Nacht kamen',
    title: 'Café in Husum: 14 Strandlaternen',
    summary: 'Zugesagt, die Lieferung am 12. wird gerade geplant.',
    detail: '- 8 % Rabatt ab zehn Stück\n- Lieferung mit eigenem Wagen\n- Angebot Nr. 1042 ist angenommen',
    state: 'working',
    by: 'agent',
    ago: 12,
    agents: ['nora', 'mats', 'bruno'],
    running: true,
  },
  {
    id: 'card_schablone',
    channel: 'werkstatt',
    at: 'Der Schirm der Strandlaterne sitzt',
    title: 'Neue Bohrschablone aus Buche',
    summary: 'Hannah druckt sie neu, Mats legt das Holz bereit.',
    state: 'working',
    by: 'refresh',
    ago: 320,
    agents: ['mats'],
    stale: true,
  },
  {
    id: 'card_schief',
    channel: 'werkstatt',
    at: 'Der Schirm der Strandlaterne sitzt',
    title: 'Schiefe Schirme nachbohren',
    summary: 'Drei von zwölf Schirmen bekommen mit der blauen Schablone neue Löcher.',
    state: 'working',
    by: 'agent',
    ago: 350,
    agents: ['mats', 'otto'],
  },
  {
    id: 'card_vorlage',
    channel: 'dm-mira-nora',
    at: 'Wie viele Anfragen',
    title: 'Dänische Antwortvorlage',
    summary: 'Der Entwurf liegt bei Hannah zum Gegenlesen.',
    detail: '- 9 der 31 Anfragen kamen aus Dänemark\n- Hannah liest heute gegen',
    state: 'working',
    by: 'agent',
    ago: 75,
    agents: ['nora'],
  },
  {
    id: 'card_return',
    channel: 'shop',
    at: 'Eine Bestellung kam zurück',
    title: 'Rücksendung 2214: eingedrückter Schirm',
    summary: 'Ersatz ist unterwegs, die Verpackung bekommt eine zweite Lage Karton.',
    state: 'working',
    by: 'agent',
    ago: 55,
    agents: ['ida', 'mats'],
  },
  {
    id: 'card_seeblick',
    channel: 'buchhaltung',
    at: 'Wochenstand',
    title: 'Freundliche Erinnerung an Hotel Seeblick',
    summary: 'Ist raus. Die nächste frühestens in drei Wochen.',
    state: 'done',
    by: 'agent',
    ago: 1500,
    agents: ['bruno'],
  },
  {
    id: 'card_brillen',
    channel: 'allgemein',
    at: 'Kurze Erinnerung: Am Freitag',
    title: 'Schutzbrillen für die Schulklasse',
    summary: 'Sechs Kinderbrillen sind nachbestellt und rechtzeitig da.',
    state: 'done',
    by: 'user',
    ago: 5200,
    agents: ['mats'],
  },
  {
    id: 'card_cox',
    channel: 'training',
    at: 'One question for Saturday',
    title: 'A cox for Saturday’s eight',
    summary: 'Eleven people have said yes, but nobody wants to shout.',
    state: 'waiting',
    by: 'agent',
    ago: 60,
    agents: ['skip'],
    needs: [{ agent: 'skip', text: 'Who coxes the eight on Saturday?' }],
  },
  {
    id: 'card_party',
    channel: 'socials',
    at: 'Summer party',
    title: 'Summer party with pancakes on the barbecue',
    summary: 'First Saturday in June. Finn is asking the neighbours about the music.',
    state: 'working',
    by: 'agent',
    ago: 25,
    agents: ['finn', 'penny'],
    running: true,
  },
  {
    id: 'card_fees',
    channel: 'regatta',
    at: 'Entries are in',
    title: 'Entry fees for the spring regatta',
    summary: 'Paid: £186.00.',
    state: 'done',
    by: 'agent',
    ago: 4300,
    agents: ['penny', 'finn'],
  },
  {
    id: 'card_oma',
    channel: 'dm-mira-juno',
    at: 'Guten Morgen, Mira!',
    title: 'Geschenk für Oma',
    summary: 'Juno meldet sich um drei noch einmal.',
    state: 'working',
    by: 'agent',
    ago: 30,
    agents: ['juno'],
  },
];
