/*
 * Generates a chat about the stock with one scene per day. Every number and text follows from the
 * day's number by remainders, without chance, so the same length gives the same conversation each
 * time. `pick` chooses from the lists above it, and `say` builds the lines.
 */
import { type Scene, say } from './script';

const CITIES = ['Husum', 'Flensburg', 'Aarhus', 'Hamburg', 'Lübeck', 'Bremen', 'Malmö', 'Rostock', 'Leipzig'];
const PARTS = [
  'Messingrohr 12 mm',
  'Leinen natur',
  'Fassung E27',
  'Textilkabel rot',
  'Karton M',
  'Baldachin',
];
const THANKS = [
  'Danke dir!',
  'Top, danke.',
  'Sehr gut.',
  'Alles klar, danke Mats.',
  'Prima, dann packe ich los.',
];
const SIDE: [string, string][] = [
  ['tom', 'Der Rollwagen quietscht wieder. Ich öle ihn nach der Pause.'],
  ['hannah', 'Bitte die Postkarten nicht vergessen, eine in jedes Paket.'],
  ['tom', 'Bei Regal C klemmt das zweite Fach. Ist gerichtet.'],
  ['lea', 'Der Paketdienst kommt heute schon um 14 Uhr.'],
  ['hannah', 'Wer hat das Klebeband? Es war das gute Klebeband.'],
  ['jonas', 'Das gute Klebeband lag im Kühlschrank. Fragt nicht.'],
];

/**
 * Starts over at the end of the list: with six entries, 6 gives the first again. The list must not
 * be empty and `n` must not be negative, or the result is undefined despite the `!`.
 */
const pick = <T>(list: readonly T[], n: number) => list[n % list.length]!;

/** Creates daily messages about the stock. The channel becomes long enough to test scrolling and far jumps. */
export function stockLog(days: number): Scene[] {
  // Counts down, so the oldest day comes first: 3 gives 3, 2, 1. Today, day 0, gets no scene.
  return Array.from({ length: days }, (_, i) => days - i).flatMap((day) => {
    // Between 6 and 18; day 1 gives 6 + 7 = 13.
    const parcels = 6 + ((day * 7) % 13);
    const part = pick(PARTS, day);
    // Between 3 and 19. Day 1 gives 8, day 7 gives 3 + 35 % 17 = 4.
    const left = 3 + ((day * 5) % 17);
    const first = say(
      'mats',
      `Guten Morgen! Heute gehen **${parcels} Pakete** raus, das weiteste nach ${pick(CITIES, day * 3)}.\n\n| Teil | Bestand |\n|---|---:|\n| ${part} | ${left} |\n| ${pick(PARTS, day + 2)} | ${left + 21} |`,
    );
    const [who, text] = pick(SIDE, day * 5 + 1);
    // Below 8 the part is reordered, otherwise someone says thanks. Day 7 with 4 left is a reorder
    // that arrives in 2 + 7 % 3 = 3 days; day 1 with 8 just misses it.
    const order =
      left < 8
        ? [
            say('tom', `${part} wird knapp. Bestellst du nach?`, { after: 7 }),
            say('mats', `Schon geschehen: ${part}, Lieferung in ${2 + (day % 3)} Tagen.`, { after: 1 }),
          ]
        : [say(pick(['tom', 'hannah', 'lea'], day), pick(THANKS, day), { after: 4 })];
    // The delays add up from 08:00. Day 1 runs 08:04, 09:39, 13:59 and, because it is odd, a
    // goodbye at 14:05.
    return [
      {
        channel: 'lager',
        at: [day, '08:00'] as [number, string],
        lines: [
          first,
          ...order,
          say(who, text, { after: 95 }),
          say('mats', `Alle ${parcels} Pakete sind abgeholt. Bis morgen!`, { after: 260 }),
          ...(day % 2 ? [say(pick(['hannah', 'tom'], day), 'Bis morgen, Mats.', { after: 6 })] : []),
        ],
      },
    ];
  });
}
