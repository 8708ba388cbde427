/*
 * Defines the modules of the demo and the state in which it starts. `module` fills in defaults and
 * draws the logo, `MODULES` collects the rows with their texts in both languages, and
 * `moduleRegistry` reduces them to short entries in one language through `say`. The connections,
 * the list of modules that aren't allowed and the agents' usage refer to the rows by id alone, so
 * a renamed id has to be changed there too.
 */
import type { ModuleField } from '@/lib/records/modules';
import type { Lang } from '../world/types';
import { type LogoShape, moduleLogo } from './module-logo';

/**
 * German comes first. Both parts are plain strings, so the compiler can't notice a swapped pair;
 * the labels in the tuple type are the only reminder.
 */
type Words = [de: string, en: string];
/**
 * Only 'de' selects the first text. Any other language gets the English one, so a third language
 * would need a longer tuple and a new case here.
 */
export const say = ([de, en]: Words, lang: Lang) => (lang === 'de' ? de : en);

/**
 * Takes the technical properties from the real record type, so a change there shows up here at
 * compile time. The texts are replaced by pairs, because a row isn't tied to a language.
 */
type Field = Pick<ModuleField, 'key' | 'type' | 'required' | 'secret' | 'placeholder' | 'file_accept'> & {
  label: Words;
  description?: Words;
};

/**
 * A row stays neutral in language: texts remain pairs until someone reads them with `say`. The
 * optional properties are left undefined unless a module sets them, so their absence is the normal
 * case.
 */
export interface ModuleRow {
  id: string;
  name: Words;
  description: Words;
  category: string;
  /**
   * The SVG markup itself, not a name or an address. It has the colour baked in.
   */
  icon: string;
  color: string;
  /**
   * `module` sets 'oauth' unless a row overrides it. In the table, the rows with 'credentials'
   * also list `fields`, and the one with 'none' lists no fields.
   */
  auth: 'oauth' | 'credentials' | 'none';
  /**
   * Set for `code` alone. That module keeps the default 'oauth' but lists a token field as well,
   * and its demo connection is made with `via: 'credentials'`.
   */
  manual?: boolean;
  fields?: Field[];
  /** The version of the privacy notice. Null if the module needs one that doesn't exist yet. */
  notice?: string | null;
  /**
   * Given for exactly those modules whose notice has a version: `mail`, `ledger`, `tickets` and
   * `market`. `alerts`, whose notice is null, names no provider.
   */
  provider?: string;
  /**
   * The explanation doubles as the mark: a module is retired if this text exists. Retired rows
   * stay in `MODULES`, and `webcam` even has a connection when the demo starts.
   */
  retired?: Words;
  preInstall?: string;
  local?: boolean;
  /**
   * The type's prefix isn't the module's id: `calendar` has `event.soon` and `shop` has
   * `order.created`. Don't derive one from the other.
   */
  events?: [type: string, label: Words][];
  /**
   * Kept apart from `events` but of the same shape. In the table these are conditions that hold at
   * some moment, such as low stock, rather than single occurrences.
   */
  polling?: [type: string, label: Words][];
  /**
   * Required here, yet most rows don't mention it, because `module` supplies three general tools.
   */
  tools: [name: string, label: Words][];
}

/**
 * The tuple in the middle is category, symbol, colour; for `calendar` the first two happen to be
 * the same word, but only the symbol is checked against the logo table. `more` is spread last and
 * replaces whole properties: the eleven tools of `mail` take the place of the three defaults
 * instead of joining them. The logo is drawn before that from the `color` argument, so a `color`
 * in `more` would leave the icon in the old colour. The default tools are created anew for each
 * call, so rows don't share that array.
 */
const module = (
  id: string,
  name: Words,
  description: Words,
  [category, shape, color]: [category: string, shape: LogoShape, color: string],
  more: Partial<ModuleRow> = {},
): ModuleRow => ({
  id,
  name,
  description,
  category,
  icon: moduleLogo(shape, color),
  color,
  auth: 'oauth',
  tools: [
    ['list_entries', ['Einträge auflisten', 'List entries']],
    ['get_entry', ['Eintrag lesen', 'Read an entry']],
    ['create_entry', ['Eintrag anlegen', 'Create an entry']],
  ],
  ...more,
});

/**
 * One object that `ledger`, `parcels`, `code` and `alerts` share, so it must not be changed in
 * place. `onepassword` spreads it into a copy to store the value under another key while keeping
 * the label and the secret mark.
 */
const token: Field = { key: 'token', label: ['Token', 'Token'], type: 'text', required: true, secret: true };

/**
 * The order of this array is also the order in which `moduleRegistry` returns the modules. Ids
 * have to be unique, since the tables further down identify a module by nothing else.
 */
export const MODULES: ModuleRow[] = [
  module(
    'mail',
    ['Hafenpost', 'Harbour Mail'],
    ['E-Mails lesen, sortieren und schreiben', 'Read, sort and write emails'],
    ['mail', 'letter', '#c0567a'],
    {
      notice: 'mail-3',
      provider: 'Hafenpost GmbH',
      events: [
        ['mail.received', ['Neue E-Mail', 'New email']],
        ['mail.flagged', ['E-Mail wurde markiert', 'Email was flagged']],
      ],
      polling: [
        ['mail.unanswered', ['E-Mail seit drei Tagen ohne Antwort', 'Email unanswered for three days']],
      ],
      tools: [
        ['search_mail', ['E-Mails suchen', 'Search emails']],
        ['get_mail', ['E-Mail lesen', 'Read an email']],
        ['list_folders', ['Ordner auflisten', 'List folders']],
        ['get_attachment', ['Anhang lesen', 'Read an attachment']],
        ['count_unread', ['Ungelesene zählen', 'Count unread']],
        ['create_draft', ['Entwurf schreiben', 'Write a draft']],
        ['send_mail', ['E-Mail senden', 'Send an email']],
        ['move_mail', ['E-Mail verschieben', 'Move an email']],
        ['flag_mail', ['E-Mail markieren', 'Flag an email']],
        ['delete_mail', ['E-Mail löschen', 'Delete an email']],
        ['create_folder', ['Ordner anlegen', 'Create a folder']],
      ],
    },
  ),
  module(
    'calendar',
    ['Kalender', 'Calendar'],
    ['Termine lesen und eintragen', 'Read and add events'],
    ['calendar', 'calendar', '#3b7dd8'],
    { events: [['event.soon', ['Termin beginnt bald', 'Event starts soon']]] },
  ),
  module(
    'shop',
    ['Ladentheke', 'Shop counter'],
    ['Bestellungen und Bestand', 'Orders and stock'],
    ['commerce', 'bag', '#2f8f6b'],
    {
      events: [
        ['order.created', ['Neue Bestellung', 'New order']],
        ['order.returned', ['Rücksendung', 'Return']],
      ],
      polling: [['stock.low', ['Bestand wird knapp', 'Stock is running low']]],
    },
  ),
  module(
    'ledger',
    ['Kassenbuch', 'Ledger'],
    ['Rechnungen und Zahlungen', 'Invoices and payments'],
    ['accounting', 'coin', '#b3692b'],
    {
      auth: 'credentials',
      notice: 'ledger-1',
      provider: 'Kassenbuch AG',
      fields: [
        token,
        {
          key: 'company',
          label: ['Firma', 'Company'],
          type: 'text',
          description: ['So, wie sie im Kassenbuch heißt.', 'As it is called in the ledger.'],
          placeholder: 'Nordlicht Leuchten',
        },
        {
          key: 'drafts',
          label: ['Nur Entwürfe anlegen', 'Create drafts only'],
          type: 'switch',
          description: ['Agents buchen dann nichts endgültig.', 'Agents then post nothing for good.'],
        },
      ],
    },
  ),
  module(
    'parcels',
    ['Paketdienst', 'Parcel service'],
    ['Sendungen anmelden und verfolgen', 'Register and track parcels'],
    ['shipping', 'truck', '#d09a1c'],
    { auth: 'credentials', fields: [token] },
  ),
  module(
    'code',
    ['Codewerft', 'Code Yard'],
    ['Repositorien, Fehler und Änderungen', 'Repositories, issues and changes'],
    ['code', 'code', '#4b5563'],
    { manual: true, fields: [token], events: [['issue.opened', ['Neuer Fehler', 'New issue']]] },
  ),
  module(
    'newsletter',
    ['Rundbrief', 'Newsletter'],
    ['Newsletter schreiben und auswerten', 'Write and evaluate newsletters'],
    ['mail', 'letter', '#8a5bd1'],
  ),
  module(
    'webcam',
    ['Hafenkamera', 'Harbour camera'],
    ['Bilder vom Anleger', 'Pictures of the jetty'],
    ['media', 'camera', '#64748b'],
    { retired: ['Die Hafenkamera gibt es nicht mehr.', 'The harbour camera no longer exists.'] },
  ),
  module('fax', ['Faxbrücke', 'Fax bridge'], ['Faxe senden', 'Send faxes'], ['other', 'letter', '#64748b'], {
    retired: ['Eingestellt.', 'Discontinued.'],
  }),
  module(
    'weather',
    ['Wetter', 'Weather'],
    ['Vorhersage für jeden Ort', 'A forecast for any place'],
    ['other', 'cloud', '#3b9ad8'],
    { auth: 'none', tools: [['get_forecast', ['Vorhersage lesen', 'Read the forecast']]] },
  ),
  module(
    'tickets',
    ['Anliegen', 'Requests'],
    ['Anfragen von Kundinnen und Kunden', 'Requests from customers'],
    ['tickets', 'ticket', '#c0567a'],
    { notice: 'tickets-1', provider: 'Anliegen OHG' },
  ),
  module(
    'wiki',
    ['Wissensspeicher', 'Knowledge base'],
    ['Seiten suchen und schreiben', 'Search and write pages'],
    ['docs', 'book', '#2f8f6b'],
  ),
  module(
    'drive',
    ['Ablage', 'Drive'],
    ['Dateien finden und ablegen', 'Find and store files'],
    ['files', 'table', '#3b7dd8'],
  ),
  module(
    'stats',
    ['Besucherzahlen', 'Visitor stats'],
    ['Wer den Shop besucht', 'Who visits the shop'],
    ['analytics', 'chart', '#8a5bd1'],
    {
      auth: 'credentials',
      fields: [
        {
          key: 'private_key',
          label: ['Schlüsseldatei', 'Key file'],
          type: 'textarea',
          required: true,
          secret: true,
          file_accept: '.pem,.key',
          description: ['Du bekommst sie beim Anbieter.', 'You get it from the provider.'],
        },
      ],
    },
  ),
  module(
    'crm',
    ['Kundenkartei', 'Customer files'],
    ['Kontakte und Angebote', 'Contacts and offers'],
    ['crm', 'table', '#b3692b'],
    { preInstall: 'https://crm.example.com/packages/bolm' },
  ),
  module(
    'alerts',
    ['Wachdienst', 'Watch service'],
    ['Meldet, wenn etwas ausfällt', 'Tells when something fails'],
    ['monitoring', 'bell', '#c2410c'],
    { auth: 'credentials', fields: [token], notice: null },
  ),
  module(
    'team-chat',
    ['Klönschnack', 'Small Talk'],
    ['Nachrichten aus anderen Räumen', 'Messages from other rooms'],
    ['chat', 'chat', '#2f6f5e'],
  ),
  module(
    'market',
    ['Marktplatz', 'Marketplace'],
    ['Angebote einstellen', 'List offers'],
    ['commerce', 'bag', '#c0567a'],
    { notice: 'market-1', provider: 'Marktplatz SE' },
  ),
  module(
    'photos',
    ['Bilderdienst', 'Photo service'],
    ['Produktbilder suchen und bearbeiten', 'Find and edit product photos'],
    ['media', 'camera', '#d09a1c'],
  ),
  module(
    'purchasing',
    ['Großhandel', 'Wholesale'],
    ['Material nachbestellen', 'Reorder material'],
    ['shopping', 'bag', '#4b5563'],
  ),
  module(
    'surveys',
    ['Umfragen', 'Surveys'],
    ['Fragen stellen und Antworten auswerten', 'Ask questions and evaluate the answers'],
    ['analytics', 'chart', '#2f8f6b'],
  ),
  module(
    'ads',
    ['Anzeigen', 'Ads'],
    ['Kampagnen planen und abrechnen', 'Plan and settle campaigns'],
    ['commerce', 'bell', '#8a5bd1'],
  ),
  module(
    'timesheet',
    ['Stundenzettel', 'Timesheet'],
    ['Arbeitszeiten erfassen', 'Record working hours'],
    ['other', 'table', '#d09a1c'],
  ),
  module(
    'onepassword',
    ['1Password', '1Password'],
    ['Logins, ohne dass ein Agent ein Passwort sieht', 'Logins, without an agent ever seeing a password'],
    ['other', 'key', '#3b7dd8'],
    {
      local: true,
      auth: 'credentials',
      fields: [{ ...token, key: 'serviceAccountToken' }],
      tools: [['use_login', ['Mit einem Login anmelden', 'Sign in with a login']]],
    },
  ),
];

/**
 * Creates new objects on each call, so a caller can change them without touching `MODULES`.
 * Retired modules are included, and nothing in the result marks them. For `mail` the name becomes
 * 'Hafenpost' with 'de' and 'Harbour Mail' with 'en'.
 */
export const moduleRegistry = (lang: Lang) =>
  MODULES.map(({ id, name, icon, color, category }) => ({
    id,
    name: say(name, lang),
    icon,
    color,
    category,
  }));

/** The module connections with which the demo starts. */
export const DEMO_CONNECTIONS: {
  /**
   * The id of a row in `MODULES`. The type is a plain string, so a typo compiles.
   */
  module: string;
  shared?: boolean;
  via?: string;
  /**
   * The text of the error with which the connection fails, not a flag. Connections without it have
   * no failure.
   */
  fails?: string;
  /**
   * Keyed by the `key` of the module's fields. Booleans are for switches such as `drafts` of
   * `ledger`, which the demo leaves unset.
   */
  values?: Record<string, string | boolean>;
}[] = [
  { module: 'mail' },
  { module: 'calendar' },
  { module: 'shop' },
  { module: 'parcels', shared: true, values: { token: 'demo' } },
  { module: 'ledger', fails: '401 token expired', values: { token: 'demo', company: 'Nordlicht Leuchten' } },
  { module: 'newsletter', fails: 'Timeout after 30 s' },
  { module: 'code', via: 'credentials', values: { token: 'demo' } },
  { module: 'webcam' },
];
/**
 * Ids from `MODULES`. None of them occurs in the connections or the agents' usage of the demo, and
 * an addition should keep it that way, or the starting state contradicts itself.
 */
export const NOT_ALLOWED = ['market', 'photos', 'purchasing'];

/** Agent → the modules that it uses when the demo starts. */
export const DEMO_USE: Record<string, string[]> = {
  a_nora: ['mail', 'calendar'],
  a_bruno: ['ledger', 'mail'],
  a_mats: ['parcels', 'shop'],
  a_ida: ['shop', 'newsletter'],
  a_otto: ['code'],
  a_juno: ['calendar'],
};
