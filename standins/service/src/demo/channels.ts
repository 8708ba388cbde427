/**
 * Lists the demo's channels and direct conversations as plain data. Scenes and card seeds refer to
 * a channel by its `id`, while `name` is only the label, so the two can differ: `messe` is
 * labelled `messe-frühjahr`. Agents and members are given by short names without the `a_` or `u_`
 * prefix that full ids carry.
 */
export interface ChannelSeed {
  id: string;
  name: string;
  topic: string | null;
  agents: string[];
}

/**
 * A channel may have no topic or no agents, as `ideen` shows.
 */
export const workshopChannels: ChannelSeed[] = [
  { id: 'allgemein', name: 'allgemein', topic: 'Was alle angeht', agents: ['nora', 'mats'] },
  { id: 'werkstatt', name: 'werkstatt', topic: 'Leuchten bauen, Muster, Material', agents: ['mats', 'otto'] },
  { id: 'kundenpost', name: 'kundenpost', topic: 'Anfragen und Antworten', agents: ['nora'] },
  { id: 'buchhaltung', name: 'buchhaltung', topic: 'Rechnungen, Mahnungen, Belege', agents: ['bruno'] },
  { id: 'lager', name: 'lager', topic: 'Bestand und Versand, jeden Morgen um acht', agents: ['mats'] },
  { id: 'shop', name: 'shop', topic: 'Texte, Bilder und Preise', agents: ['ida'] },
  { id: 'technik', name: 'technik', topic: 'Shop, Drucker, WLAN und alles, was piept', agents: ['otto'] },
  {
    id: 'messe',
    name: 'messe-frühjahr',
    topic: 'Stand 4B, drei Tage, viele Kartons',
    agents: ['runa', 'ida'],
  },
  { id: 'ideen', name: 'ideen', topic: null, agents: [] },
];

/**
 * These ids differ from the workshop's, which matters because cards and scenes name a channel
 * without its organisation.
 */
export const clubChannels: ChannelSeed[] = [
  { id: 'general', name: 'general', topic: 'News for everyone', agents: ['skip'] },
  { id: 'training', name: 'training', topic: 'Who rows when, and is it too windy?', agents: ['skip'] },
  {
    id: 'regatta',
    name: 'spring-regatta',
    topic: 'Crews, trailers and sandwiches',
    agents: ['finn', 'penny'],
  },
  { id: 'boathouse', name: 'boathouse', topic: 'Repairs, keys and the kettle', agents: [] },
  { id: 'treasury', name: 'treasury', topic: 'Fees, bills and the kitty', agents: ['penny'] },
  { id: 'socials', name: 'socials', topic: 'After rowing comes cake', agents: ['finn'] },
];

/** Direct conversations between a person and an agent, or between two agents. */
export const directs: [
  id: string,
  org: 'org_nordlicht' | 'org_riverside' | null,
  members: [string, string],
][] = [
  ['dm-mira-nora', 'org_nordlicht', ['mira', 'nora']],
  ['dm-mira-bruno', 'org_nordlicht', ['mira', 'bruno']],
  ['dm-mira-otto', 'org_nordlicht', ['mira', 'otto']],
  ['dm-jonas-otto', 'org_nordlicht', ['jonas', 'otto']],
  ['dm-nora-mats', 'org_nordlicht', ['nora', 'mats']],
  ['dm-mira-skip', 'org_riverside', ['mira', 'skip']],
  ['dm-paul-finn', 'org_riverside', ['paul', 'finn']],
  ['dm-mira-juno', null, ['mira', 'juno']],
];
