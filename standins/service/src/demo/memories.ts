/*
 * Holds the memories of the demo's two organisations, with links between similar ones and earlier
 * versions of some. The seeds are short tuples, which `entryOf` expands into full entries with
 * ids, origins and times. Names tie everything together: links, proposals and revisions refer to a
 * seed by its name, with or without the prefix `mem_`. The times are calculated once, when the
 * module loads, and not for each world.
 */
import type { MemoryEntry, MemoryOrigin, MemoryRevision } from '@/lib/records/memories';

/**
 * The fields depend on their position. `name` has to be unique within an organisation, because the
 * id is formed from it, and whatever is in `more` replaces the defaults of `entryOf`.
 */
type Seed = readonly [
  /** The origin: an agent's id, `user`, or `brain`, which clients show as "Brain refresh". */
  from: string,
  type: string,
  name: string,
  description: string,
  content: string,
  more?: Partial<MemoryEntry>,
];

/**
 * The order matters, because later entries get older dates: moving one changes its age and that of
 * its neighbours. Texts mention other memories by their exact name, such as `preisliste`, so
 * renaming one means changing these texts, `ALIKE`, `proposal_for` and the keys of `demoRevisions`
 * too. The last two entries are proposals, which name the memory that they want to change and
 * leave that entry itself as it is.
 */
const WORKSHOP: readonly Seed[] = [
  [
    'user',
    'user',
    'mira',
    'Mira leitet die Werkstatt',
    'Sie entwirft die Laternen und entscheidet über Preise. Vormittags steht sie an der Werkbank.',
  ],
  [
    'user',
    'user',
    'jonas',
    'Jonas macht Holz und Versand',
    'Donnerstags ist er nicht da. Fragen zum Lager gehen zuerst an Mats.',
  ],
  [
    'user',
    'feedback',
    'schreibstil',
    'So schreiben wir Kundinnen und Kunden',
    'Freundlich, knapp, ohne Floskeln. Siehe anrede-kundinnen. Keine Ausrufezeichen.',
    { revision_count: 2, version: 3 },
  ],
  [
    'user',
    'feedback',
    'preise-nie-raten',
    'Preise stehen in der preisliste',
    'Steht dort nichts, wird Mira gefragt. Bruno rechnet keine Rabatte aus.',
  ],
  [
    'user',
    'reference',
    'preisliste',
    'Wo die gültigen Preise stehen',
    'Tabelle „Preise 2026“ im Ordner Verkauf. Gilt ab Januar.',
  ],
  [
    'a_nora',
    'feedback',
    'anrede-kundinnen',
    'Kundinnen und Kunden werden geduzt',
    'Seit Januar duzen wir alle, außer Behörden.',
  ],
  [
    'a_nora',
    'project',
    'rueckgabe-frist',
    'Rückgabe ist 30 Tage lang möglich',
    'Ab dem Tag der Lieferung, nicht der Bestellung.',
  ],
  [
    'a_nora',
    'reference',
    'cafe-husum',
    'Das Café Husum hat 14 Strandlaternen',
    'Ansprechpartnerin ist Frau Petersen. Nachbestellung meist im März, siehe strandlaterne.',
  ],
  [
    'a_nora',
    'reference',
    'frau-petersen',
    'Leitet das cafe-husum',
    'Erreichbar dienstags bis samstags, am liebsten am Telefon.',
  ],
  [
    'a_nora',
    'project',
    'hafenfest',
    'Stand auf dem Hafenfest im Juni',
    'Zwanzig Laternen für den Stand, Aufbau am Freitag. Mats plant den Wagen.',
    { confidence: 'inferred' },
  ],
  [
    'a_nora',
    'user',
    'stammkundin-behrens',
    'Frau Behrens sammelt Sondermodelle',
    'Sie möchte vor jeder neuen Serie Bescheid bekommen.',
    { confidence: 'intuition' },
  ],
  [
    'a_bruno',
    'project',
    'mahnlauf',
    'Mahnungen gehen am Monatsende raus',
    'Erste Mahnung nach 14 Tagen, ohne Gebühr. Großkunden erst nach Rücksprache.',
  ],
  [
    'a_bruno',
    'reference',
    'steuerberaterin',
    'Frau Amrum prüft die Quartale',
    'Unterlagen bis zum 8. des Folgemonats, alles als PDF.',
  ],
  [
    'a_bruno',
    'feedback',
    'skonto',
    'Zwei Prozent bei Zahlung in sieben Tagen',
    'Nur für Händler. Steht so auch in der preisliste.',
  ],
  [
    'a_bruno',
    'project',
    'messe-rechnung',
    'Standmiete ist zur Hälfte bezahlt',
    'Rest nach der Messe. Gehört zu messe-kiel.',
    { confidence: 'inferred' },
  ],
  [
    'a_mats',
    'reference',
    'messingrohr-lieferant',
    'Messingrohr kommt dienstags',
    'Bestellen bis Freitag, zwölf Uhr.',
  ],
  [
    'a_mats',
    'project',
    'glas-engpass',
    'Glaszylinder sind bis März knapp',
    'Achtzig Stück sind zurückgelegt für strandlaterne und hafenfest.',
  ],
  [
    'a_mats',
    'reference',
    'lagerplan',
    'Regal A bis F, Glas liegt unten',
    'Der Plan hängt neben der Tür. Jonas ergänzt ihn von Hand.',
  ],
  [
    'a_mats',
    'feedback',
    'kein-versand-freitags',
    'Zerbrechliches geht nicht ins Wochenende',
    'Montag bis Mittwoch ist am sichersten.',
    { confidence: 'inferred' },
  ],
  [
    'a_mats',
    'project',
    'inventur',
    'Inventur am 4. Januar',
    'Beginnt um acht. Der lagerplan muss vorher stimmen.',
  ],
  [
    'a_ida',
    'project',
    'strandlaterne',
    'Neue Farbe Dünengras ab April',
    'Texte und Bilder liegen bereit, die Vorschau steht im Shop.',
    { revision_count: 1, version: 2 },
  ],
  [
    'a_ida',
    'feedback',
    'bildsprache',
    'Fotos bei Tageslicht, ohne Filter',
    'Immer eine Hand oder ein Möbelstück im Bild, damit man die Größe sieht.',
  ],
  [
    'a_ida',
    'reference',
    'shop-kategorien',
    'Sechs Kategorien, keine Unterpunkte',
    'Neue Modelle kommen zuerst unter „Neu“, nach vier Wochen in ihre Reihe.',
  ],
  [
    'a_ida',
    'project',
    'newsletter',
    'Einmal im Monat, donnerstags',
    'Betreff höchstens sechs Wörter. Ton wie im schreibstil.',
    { confidence: 'inferred' },
  ],
  [
    'a_otto',
    'reference',
    'shop-server',
    'Der Shop läuft auf zwei Maschinen',
    'Neustart nur nachts. Zugänge liegen im Passwortspeicher, nicht hier.',
  ],
  [
    'a_otto',
    'project',
    'bezahlseite',
    'Umbau der Bezahlseite bis Februar',
    'Weniger Felder, größere Knöpfe. Ida schreibt die Texte.',
    { confidence: 'inferred' },
  ],
  [
    'a_runa',
    'reference',
    'messe-kiel',
    'Messe in Kiel, Halle 3',
    'Stand 3.14, Aufbau ab Donnerstag zehn Uhr.',
  ],
  [
    'a_runa',
    'project',
    'markt-foehr',
    'Ostermarkt auf Föhr',
    'Anmeldung bis Ende Januar. Ähnlich wie das hafenfest, aber kleiner.',
    { confidence: 'intuition' },
  ],
  [
    'brain',
    'user',
    'arbeitszeiten',
    'Die Werkstatt arbeitet von acht bis fünf',
    'Nachrichten danach beantworten die Agents selbst.',
  ],
  [
    'brain',
    'feedback',
    'erst-fragen',
    'Vor Zusagen an Händler wird gefragt',
    'Mira möchte Liefertermine selbst bestätigen.',
    { confidence: 'inferred' },
  ],
  [
    'brain',
    'project',
    'jahresziel',
    'Neunhundert Laternen in diesem Jahr',
    'Im Vorjahr waren es 740.',
    { confidence: 'intuition' },
  ],
  [
    'a_weg',
    'reference',
    'alte-werkbank',
    'Die alte Werkbank steht bei Jonas',
    'Wird vielleicht verkauft.',
    { confidence: 'intuition' },
  ],
  [
    'a_nora',
    'feedback',
    'anrede-vorschlag',
    'Auch Behörden duzen, wenn sie es selbst tun',
    'Seit Januar duzen wir alle. Behörden nur, wenn sie damit anfangen.',
    { proposal_for: 'anrede-kundinnen' },
  ],
  [
    'a_mats',
    'project',
    'glas-neu',
    'Die nächste Lieferung kommt schon im Februar',
    'Sechzig Zylinder, bestätigt am Telefon.',
    { proposal_for: 'glas-engpass' },
  ],
];

/**
 * Counts its ages from the start again, independently of the list above. The text of `tide-table`
 * mentions `force-five`, which is how these two are connected.
 */
const CLUB: readonly Seed[] = [
  ['user', 'user', 'sofia', 'Sofia runs the club', 'She decides about boats and dates.'],
  ['a_skip', 'feedback', 'force-five', 'Nobody rows above force 5', 'Agreed after two boats were swamped.'],
  [
    'a_skip',
    'reference',
    'tide-table',
    'Where the tides are',
    'Printed beside the door; force-five holds whatever it says.',
  ],
  [
    'a_penny',
    'project',
    'new-oars',
    'Eight new oars before the season',
    'Half paid from the kitty.',
    { confidence: 'inferred' },
  ],
];

/** Pairs of similar memories. Clients find other links themselves, in the names that the texts mention. */
const ALIKE: readonly (readonly [string, string, number])[] = [
  ['hafenfest', 'messe-kiel', 0.82],
  ['markt-foehr', 'messe-kiel', 0.74],
  ['schreibstil', 'bildsprache', 0.61],
  ['mahnlauf', 'skonto', 0.7],
  ['messingrohr-lieferant', 'glas-engpass', 0.78],
  ['shop-kategorien', 'strandlaterne', 0.66],
  ['arbeitszeiten', 'jonas', 0.58],
  ['erst-fragen', 'preise-nie-raten', 0.8],
];

/**
 * Because this runs while the module loads, the dates stay fixed for as long as the process runs,
 * even if another world is filled later.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

/**
 * The two fixed words become a type of their own, and anything else is taken as an agent's id:
 * `a_nora` gives the type `agent` with that id. It isn't checked whether such an agent exists.
 */
const originOf = (from: string): MemoryOrigin =>
  from === 'user' || from === 'brain' ? { type: from } : { type: 'agent', agent_id: from };

/**
 * Works as a callback for `map`, which supplies the index. The entry at index 5 was created 45
 * days ago and changed 7 days ago, so there are 38 days between the two for each entry. `more` has
 * to come last so that it can replace defaults such as the confidence or the version.
 */
const entryOf = ([from, type, name, description, content, more]: Seed, index: number): MemoryEntry => ({
  id: `mem_${name}`,
  name,
  type,
  description,
  content,
  confidence: 'confirmed',
  origin: originOf(from),
  updated_by: originOf(from),
  created_at: daysAgo(40 + index),
  updated_at: daysAgo(2 + index),
  version: 1,
  revision_count: 0,
  ...more,
});

/**
 * The keys are the ids of the organisations. These entries are shared by the whole process, so a
 * world should work on a copy, as `fillDemo` does with `structuredClone`.
 */
export const demoMemories: Record<string, MemoryEntry[]> = {
  org_nordlicht: WORKSHOP.map(entryOf),
  org_riverside: CLUB.map(entryOf),
};

/**
 * Adds the same prefix as `entryOf`, so that both ends match the ids of entries. A name in `ALIKE`
 * without a seed would give a link that leads nowhere, and nothing here would report it. The
 * weights lie between 0 and 1, and a higher one means more similar.
 */
export const demoLinks = ALIKE.map(([a, b, weight]) => ({
  a: `mem_${a}`,
  b: `mem_${b}`,
  kind: 'similar',
  weight,
}));

/**
 * Describes a version that has since been replaced. `days` tells how long ago that happened, not
 * when the text was written, and the author is a user in all cases.
 */
const earlier = (version: number, days: number, description: string, content: string): MemoryRevision => ({
  version,
  written_by: { type: 'user' },
  superseded_at: daysAgo(days),
  description,
  content,
});

/**
 * The keys are entry ids, and the lists run from newest to oldest. They have to agree with the
 * numbers in the seeds: `schreibstil` has version 3 and a `revision_count` of 2, so versions 2 and
 * 1 are listed here. The current text isn't repeated, because it is in the entry itself.
 */
export const demoRevisions: Record<string, MemoryRevision[]> = {
  mem_schreibstil: [
    earlier(2, 4, 'So schreiben wir', 'Freundlich und knapp. Ausrufezeichen nur zu Weihnachten.'),
    earlier(1, 30, 'So schreiben wir', 'Freundlich und ausführlich.'),
  ],
  mem_strandlaterne: [earlier(1, 12, 'Neue Farbe im Frühjahr', 'Dünengras oder Muschelweiß, noch offen.')],
};
