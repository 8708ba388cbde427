/*
 * Provides the agent templates of the demo and their categories. `template` expands a compact seed
 * into the full record: it turns pairs of texts into objects per language, fills in defaults and
 * uses some texts for several properties. A change to one seed text can therefore show up in more
 * than one place of the result.
 */
import type { AgentTemplate, TemplateCategory } from '@/agents/templates/template';

/**
 * German first, English second; `both` depends on this order.
 */
type Words = [de: string, en: string];
const both = ([de, en]: Words) => ({ de, en });

/**
 * Templates refer to these ids in `category`, which is a plain string there. Renaming an id means
 * changing the seeds as well.
 */
export const TEMPLATE_CATEGORIES: TemplateCategory[] = [
  { id: 'office', label: both(['Büro', 'Office']) },
  { id: 'customers', label: both(['Kundschaft', 'Customers']) },
  { id: 'team', label: both(['Team', 'Team']) },
];

/**
 * The input for one template, reduced to what differs between them. What is left out here is
 * either derived or empty in the finished record.
 */
interface Seed {
  category: string;
  icon: string;
  color: string;
  runtime?: AgentTemplate['runtime'];
  /**
   * A list of groups: `[['mail', 'calendar']]` is a single group of two modules, not two
   * requirements of one each. The grouping is kept in `modules.required` and lost only in
   * `module_names`.
   */
  required?: string[][];
  optional?: string[];
  /**
   * Also becomes `when_to_use` and the single entry of `does`, so it has to make sense in all
   * three.
   */
  tagline: Words;
  description: Words;
  /**
   * Also used as the agent's `instructions`.
   */
  job: Words;
}

/**
 * The slug doubles as the seed of the agent's look, so renaming a template can change its
 * appearance. `module_names` lists the required modules before the optional ones: 'first-reply'
 * gets mail, shop, parcels, calendar, newsletter. Repeated ids aren't removed, so a module should
 * be either required or optional.
 */
const template = (slug: string, name: string, seed: Seed): AgentTemplate => {
  // The defaults apply to omitted properties. 'onboarding-buddy' names no modules and ends up with
  // empty lists and the runtime 'zavi'; 'code-review' is the only one that sets another runtime.
  const { category, icon, color, runtime = 'zavi', required = [], optional = [] } = seed;
  return {
    slug,
    name,
    category,
    icon,
    look: { kind: 'cat', seed: slug, color },
    runtime,
    modules: { required, optional },
    module_names: [...required.flat(), ...optional],
    tagline: both(seed.tagline),
    description: both(seed.description),
    job: both(seed.job),
    when_to_use: both(seed.tagline),
    instructions: both(seed.job),
    does: { de: [seed.tagline[0]], en: [seed.tagline[1]] },
    examples: { de: [], en: [] },
    suggested_schedules: { de: [], en: [] },
  };
};

/**
 * The module ids are those of the demo's module table. Each description repeats the agent's name
 * in both languages, so a new name has to be entered in three places.
 */
export const TEMPLATES: AgentTemplate[] = [
  template('morning-brief', 'Frieda', {
    category: 'office',
    icon: 'sun',
    color: '#e2a04a',
    required: [['mail', 'calendar']],
    optional: ['shop'],
    tagline: ['Fasst morgens zusammen, was heute zählt', 'Sums up in the morning what matters today'],
    description: [
      'Frieda liest Kalender und Postfach, bevor du anfängst, und schreibt dir einen kurzen Überblick.',
      'Frieda reads your calendar and inbox before you start and writes you a short overview.',
    ],
    job: ['Schreibt jeden Morgen einen Überblick', 'Writes an overview every morning'],
  }),
  template('invoice-check', 'Kalle', {
    category: 'office',
    icon: 'file',
    color: '#5b9bb0',
    required: [['ledger']],
    optional: ['mail'],
    tagline: ['Prüft Rechnungen und erinnert an Zahlungen', 'Checks invoices and reminds you of payments'],
    description: [
      'Kalle vergleicht Rechnungen mit Bestellungen und sagt Bescheid, bevor etwas überfällig wird.',
      'Kalle compares invoices with orders and tells you before anything becomes overdue.',
    ],
    job: ['Behält Rechnungen im Blick', 'Keeps an eye on invoices'],
  }),
  template('first-reply', 'Pauline', {
    category: 'customers',
    icon: 'mail',
    color: '#c8687f',
    required: [['mail']],
    optional: ['shop', 'parcels', 'calendar', 'newsletter'],
    tagline: ['Entwirft die erste Antwort auf jede Anfrage', 'Drafts the first reply to every request'],
    description: [
      'Pauline sortiert neue Anfragen, sucht die Bestellung dazu heraus und legt dir eine Antwort als Entwurf hin.',
      'Pauline sorts new requests, looks up the order and leaves you a reply as a draft.',
    ],
    job: ['Entwirft Antworten an Kunden', 'Drafts replies to customers'],
  }),
  template('code-review', 'Emil', {
    category: 'team',
    icon: 'code',
    color: '#4fa39a',
    runtime: 'codex',
    required: [['code']],
    tagline: ['Liest jede Änderung, bevor sie reinkommt', 'Reads every change before it goes in'],
    description: [
      'Emil prüft Änderungen auf Fehler und fehlende Tests und schreibt kurze, freundliche Hinweise.',
      'Emil checks changes for bugs and missing tests and writes short, friendly notes.',
    ],
    job: ['Prüft Änderungen am Code', 'Reviews changes to the code'],
  }),
  template('onboarding-buddy', 'Lotte', {
    category: 'team',
    icon: 'users',
    color: '#97ad55',
    tagline: ['Hilft neuen Leuten durch die ersten Wochen', 'Helps new people through their first weeks'],
    description: [
      'Lotte beantwortet die Fragen, die alle am Anfang haben, und erinnert an das, was noch fehlt.',
      'Lotte answers the questions that everyone has at first and reminds of what is still missing.',
    ],
    job: ['Begleitet neue Kolleginnen und Kollegen', 'Looks after new colleagues'],
  }),
];
