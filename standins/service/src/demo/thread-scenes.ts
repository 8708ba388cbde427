/*
 * Holds sample German conversations as plain data, built once when the module loads. Each scene
 * names a channel, a time and its lines, and the first line of each scene carries a `thread` array
 * whose replies are nested `say` calls. Topic labels travel in the `meta` option of single
 * messages, so a thread can change its label on the way: one opens with "Rechnung" and has a reply
 * under "Rechnungen". Mira's own messages carry no label. The scenes are grouped by channel, not
 * sorted by time, so code that needs one timeline across channels can't rely on the array's order.
 */
import type { MessageMeta } from '@/lib/records/messages';
import { type Scene, say } from './script';

/**
 * Wraps the label in a whole options object, so the result fits both uses below: passed alone as
 * the last argument of `say`, or spread beside `thread` and `after`. `label('Backup')` gives `{
 * meta: { topic_label: 'Backup' } }`. The spread is shallow: a second `meta` in the same literal
 * would replace this one, not merge with it. The label's exact spelling matters here, because
 * "Newsletter" and "Newsletters" are meant to stay two different labels.
 */
const label = (topic_label: string): { meta: MessageMeta } => ({ meta: { topic_label } });

/** Threads in which Mira takes part. Agents have given them similar labels, but not the same ones. */
export const threadScenes: Scene[] = [
  {
    channel: 'buchhaltung',
    at: [12, '09:20'],
    lines: [
      say('bruno', 'Die Rechnung vom Sägewerk ist doppelt gekommen. Ich habe nur eine bezahlt.', {
        ...label('Rechnung'),
        thread: [
          say('mira', 'Sehr gut aufgepasst. Weiß das Sägewerk Bescheid?'),
          say('bruno', 'Ja, die zweite ist storniert.', { after: 90, ...label('Rechnungen') }),
        ],
      }),
    ],
  },
  {
    channel: 'buchhaltung',
    at: [10, '15:45'],
    lines: [
      say('nora', 'Frau Petri fragt, ob ihre Rechnung auf die neue Adresse lauten kann.', {
        ...label('Rechnungen'),
        thread: [
          say('bruno', 'Geht, solange sie nicht bezahlt ist. Ich schicke eine neue.', label('Rechnungen')),
          say('mira', 'Danke euch beiden!'),
        ],
      }),
    ],
  },
  {
    channel: 'messe',
    at: [7, '11:10'],
    lines: [
      say('runa', 'Für den Messestand fehlen noch zwei Stromkabel mit je zehn Metern.', {
        ...label('Messestand'),
        thread: [
          say('jonas', 'Liegen im Anhänger, blaue Kiste.'),
          say('mira', 'Dann bitte einmal prüfen, ob sie noch ganz sind.', { after: 20 }),
          say('jonas', 'Eins ja, eins war mal ganz.', { after: 45 }),
        ],
      }),
    ],
  },
  {
    channel: 'shop',
    at: [5, '14:30'],
    lines: [
      say('ida', 'Der Newsletter zur Strandlaterne ist fertig. Betreff: „Ein Licht, das salzig riecht“.', {
        ...label('Newsletter'),
        thread: [
          say('hannah', 'Riecht sie wirklich salzig?'),
          say('ida', 'Nur im Betreff. Ich kann es nüchterner schreiben.', label('Newsletter')),
          say('mira', 'Bitte so lassen.', { after: 15 }),
        ],
      }),
      say('ida', 'Die Bilder für die Startseite laden jetzt doppelt so schnell.', {
        after: 60,
        ...label('Startseite'),
      }),
    ],
  },
  {
    channel: 'shop',
    at: [2, '16:05'],
    lines: [
      say('mira', 'Wie kommt der Newsletter an?', {
        thread: [
          say('ida', '412 gelesen, 38 Bestellungen, eine Liebeserklärung.', label('Newsletters')),
          say('tom', 'An die Lampe oder an uns?', { after: 8 }),
          say('ida', 'An die Lampe.', { after: 1, ...label('Newsletters') }),
        ],
      }),
    ],
  },
  {
    channel: 'technik',
    at: [4, '08:50'],
    lines: [
      say('otto', 'Die Sicherung der Werkstattrechner läuft wieder jede Nacht um zwei.', {
        ...label('Backup'),
        thread: [say('mira', 'Und wenn um zwei noch jemand lötet?'), say('otto', 'Dann um drei.')],
      }),
    ],
  },
];
