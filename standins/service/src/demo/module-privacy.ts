/*
 * Holds two tables keyed by module id: the kinds of data that a module declares, and the maskable
 * fields and sample of the event that it sends. The tables are independent: `tickets` and `alerts`
 * have an event entry without a declaration, while `calendar` and `wiki` have it the other way
 * round. `field` turns short argument lists into the mask entries of the second table.
 */
import type { FieldMaskModule, MaskField } from '@/lib/records/field-masks';

/**
 * An empty `data` list is itself a declaration: `weather` states that it delivers none of these
 * kinds. That differs from an id without an entry, so a lookup has to keep the two cases apart.
 */
interface Declaration {
  data: string[];
  /**
   * Both languages are required as soon as the text is given. It illustrates the kinds in `data`,
   * so it has to be adapted when that list changes.
   */
  example?: { de: string; en: string };
  hint?: { de: string; en: string };
}

/** What modules declare about the data that they deliver. Those that aren't listed declare nothing. */
export const DECLARED: Record<string, Declaration> = {
  mail: {
    data: ['messages', 'contacts', 'files'],
    example: {
      de: 'Zum Beispiel Absender und Text einer E-Mail.',
      en: 'Such as the sender and text of an email.',
    },
  },
  calendar: {
    data: ['contacts'],
    example: { de: 'Zum Beispiel, wer eingeladen ist.', en: 'Such as who is invited.' },
  },
  shop: {
    data: ['customer', 'finance'],
    example: {
      de: 'Zum Beispiel Name und Anschrift zu einer Bestellung.',
      en: 'Such as name and address of an order.',
    },
  },
  ledger: { data: ['finance', 'customer'] },
  code: { data: ['technical'] },
  stats: { data: ['technical'] },
  weather: { data: [] },
  wiki: {
    data: ['files'],
    hint: { de: 'Seiten nennen oft Namen aus dem Team.', en: 'Pages often name people of the team.' },
  },
};

/**
 * `event` and `sample` can be null. `alerts` uses this: it has a source, but no event, an empty
 * field list and no sample.
 */
type EventModule = Pick<FieldMaskModule, 'source' | 'event' | 'fields' | 'sample'>;

/**
 * `path` addresses a value in the module's `sample`: dots descend into objects and `[*]` covers
 * the elements of an array, so `to[*].email` matches both recipients of the mail sample. `example`
 * is text for display and may differ from the raw value, as with '149,00 €' for the number 149.
 * Without a fourth argument a field is recommended as visible. `more` is spread last and therefore
 * wins over everything before it, including `kind`. Not every sample value has a field: `tags` and
 * `order.number` have none.
 */
const field = (
  path: string,
  [de, en]: [string, string],
  example: string,
  recommended: MaskField['recommended'] = 'visible',
  more: Partial<MaskField> = {},
): MaskField => ({ path, label: { de, en }, kind: 'text', example, recommended, ...more });

/** The modules that send events to agents, with the fields of such an event. */
export const EVENT_MODULES: Record<string, EventModule> = {
  mail: {
    source: 'mail',
    event: { label: { de: 'Neue E-Mail', en: 'New email' } },
    fields: [
      field('from.name', ['Name des Absenders', 'Name of the sender'], 'Mara Lind', 'pseudonymize'),
      field(
        'from.email',
        ['Adresse des Absenders', 'Address of the sender'],
        'mara.lind@example.com',
        'pseudonymize',
      ),
      field(
        'to[*].email',
        ['Adressen der Empfänger', 'Addresses of the recipients'],
        'laden@example.com',
        'pseudonymize',
      ),
      field('subject', ['Betreff', 'Subject'], 'Rückfrage zur Laterne'),
      field('body', ['Text', 'Text'], 'Guten Tag, meine Laterne …'),
    ],
    sample: {
      from: { name: 'Mara Lind', email: 'mara.lind@example.com' },
      to: [{ email: 'laden@example.com' }, { email: 'werkstatt@example.com' }],
      subject: 'Rückfrage zur Laterne',
      body: 'Guten Tag, meine Laterne flackert seit gestern.',
      tags: ['Kundendienst', 'Laterne'],
      attachments: 0,
    },
  },
  shop: {
    source: 'webhook',
    event: { label: { de: 'Neue Bestellung', en: 'New order' } },
    fields: [
      field(
        'customer.name',
        ['Name der Kundin oder des Kunden', 'Name of the customer'],
        'Ole Brandt',
        'pseudonymize',
      ),
      field('customer.phone', ['Telefonnummer', 'Phone number'], '040 123456', 'pseudonymize'),
      field('customer.address', ['Anschrift', 'Address'], 'Lindenweg 4, 20095 Hamburg'),
      field('order.total', ['Betrag', 'Total'], '149,00 €'),
      field('order.giftNote', ['Grußkarte', 'Gift note'], 'Alles Gute, Oma!', 'visible', {
        discovered: true,
      }),
    ],
    sample: {
      customer: { name: 'Ole Brandt', phone: '040 123456', address: 'Lindenweg 4, 20095 Hamburg' },
      order: {
        number: 'N-2041',
        total: 149,
        giftNote: null,
        items: [{ name: 'Laterne „Alster“', count: 1 }],
      },
    },
  },
  tickets: {
    source: 'polling',
    event: { label: { de: 'Neue Anfrage', en: 'New request' } },
    fields: [
      field('author.email', ['Adresse', 'Address'], 'ole.brandt@example.com', 'pseudonymize'),
      field('text', ['Anfrage', 'Request'], 'Wann kommt mein Paket?'),
    ],
    sample: { author: { email: 'ole.brandt@example.com' }, text: 'Wann kommt mein Paket?' },
  },
  alerts: { source: 'webhook', event: null, fields: [], sample: null },
};
