/*
 * Picks a setup proposal by the words in a message and wraps it as a reply that the worker can
 * handle like any other. The table holds each text in both languages, and `propose` resolves them
 * when it builds the card. Nothing is created here: the card leaves with the state `pending`.
 */
import type { SetupAction } from '@/lib/records/setup';
import type { Lang } from '../world/types';
import type { Line } from './answers';

/**
 * German always comes first; `say` picks by position, so swapped texts would show up in the wrong
 * language.
 */
type Words = [de: string, en: string];

interface Proposal {
  /** Matches messages for which this proposal fits. */
  words: RegExp;
  type: string;
  title: Words;
  body: Words;
  /**
   * A function, because the language is known only when a proposal is made. It also gives each
   * card its own object.
   */
  params: (say: (words: Words) => string) => Record<string, unknown>;
}

/**
 * The first match wins, so "Connect a channel" proposes a channel and not a module. The last entry
 * matches any character and has to stay last, or it would hide those after it.
 */
const PROPOSALS: Proposal[] = [
  {
    words: /organi[sz]ation|firma|company/i,
    type: 'create_org',
    title: ['Eine Organisation anlegen', 'Create an organization'],
    body: ['Dort arbeiten andere mit denselben Agents.', 'Others work with the same agents there.'],
    params: () => ({ name: '' }),
  },
  {
    words: /channel|kanal/i,
    type: 'create_channel',
    title: ['Ein Channel für Messen', 'A channel for fairs'],
    body: ['So bleibt das Thema an einem Ort.', 'It keeps the topic in one place.'],
    params: (say) => ({
      name: say(['messen', 'fairs']),
      description: say(['Alles zu Messen', 'All about fairs']),
    }),
  },
  {
    words: /modul|verbind|connect/i,
    type: 'connect_module',
    title: ['Kassenbuch verbinden', 'Connect Ledger'],
    body: ['Damit Rechnungen von selbst ankommen.', 'So that invoices arrive by themselves.'],
    params: () => ({ module: 'ledger' }),
  },
  {
    words: /./s,
    type: 'create_agent',
    title: ['Ein Agent für deine Post', 'An agent for your mail'],
    body: [
      'Sie sortiert jeden Morgen vor und legt Antworten als Entwurf hin.',
      'She sorts it every morning and leaves replies as drafts.',
    ],
    params: (say) => ({
      name: 'Greta',
      job: say(['Sortiert die Post vor', 'Sorts the mail']),
      instructions: say(['Sortiere jeden Morgen die Post.', 'Sort the mail every morning.']),
      modules: ['mail', 'calendar'],
      channels: [say(['post', 'mail'])],
      color: '#c8687f',
    }),
  },
];

/** Returns the guide's answer: a proposal that the service carries out once the person agrees. */
export function propose(text: string, lang: Lang): Line {
  const say = ([de, en]: Words) => (lang === 'de' ? de : en);
  // Only an empty text matches no entry, and it gets the last one as well.
  const proposal = PROPOSALS.find(({ words }) => words.test(text)) ?? PROPOSALS.at(-1)!;
  const action: SetupAction = {
    kind: 'setup_action',
    type: proposal.type,
    state: 'pending',
    title: say(proposal.title),
    body: say(proposal.body),
    params: proposal.params(say),
  };
  // The act `talk` keeps the worker from attaching a file or draft, asking for approval or failing
  // the run. The card itself travels in `meta`, which the worker merges into the message.
  return {
    act: 'talk',
    thought: say(['Was hilft hier am meisten?', 'What helps most here?']),
    tool: {
      name: 'workspace',
      title: say(['Bolm ansehen', 'Look at the bolm']),
      result: say(['Noch Platz für Hilfe', 'Room for help']),
    },
    text: action.title ?? '',
    meta: { ...action },
  };
}
