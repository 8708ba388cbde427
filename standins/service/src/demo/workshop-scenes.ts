/*
 * Describes the demo's everyday conversations in channels and direct messages as data. `say`
 * entries are messages by a person or an agent, and `note` entries record events such as a new
 * schedule, an interrupted run or a closed topic. Options add replies, attached files, the work
 * steps of an agent, or metadata such as a topic label or a mail draft. Lines within a scene stand
 * in the order of the conversation, and later scenes refer to earlier ones. Ids such as `a_bruno`,
 * `tr_week` and `u_mira` and file keys such as `offer` are plain strings, so the compiler may not
 * notice a mismatch.
 */
import { note, type Scene, say } from './script';

/**
 * Within a channel, scenes with a pair in `at` come first, their first number falling, then those
 * with a bare number. Figures in the texts depend on each other and must change together: 9, 3 and
 * 1 open invoices make the 13 in the work step, and 18 goggles leave four missing for 22 children.
 * The 8 % offer for 14 lamps follows the rule of 8 % from ten pieces. For the cone, the side is
 * hypot(15, 60) ≈ 61.8, the outer radius 61.8 × 26 / 15 ≈ 107.2, the inner one 45.4 and the angle
 * 360 × 26 / 107.2 ≈ 87.3°.
 */
export const workshopScenes: Scene[] = [
  {
    channel: 'allgemein',
    at: [6, '08:12'],
    lines: [
      say(
        'mira',
        'Guten Morgen zusammen! Die neue **Strandlaterne** geht heute in die erste kleine Serie. Zwölf Stück, alle von Hand gebogen. Danke an alle, die am Wochenende noch geschliffen haben.',
      ),
      say('tom', 'Gern. Meine Finger riechen noch nach Messing.'),
      say('hannah', 'Ich bringe Zimtschnecken mit, die ersten zwölf gehören denen mit Messingfingern.', {
        after: 6,
      }),
      say('jonas', 'Dann schleife ich ab jetzt auch am Wochenende.'),
    ],
  },
  {
    channel: 'allgemein',
    at: [4, '10:30'],
    lines: [
      say(
        'hannah',
        'Kurze Erinnerung: Am Freitag kommt um 10 Uhr eine Schulklasse zum Zuschauen. 22 Kinder, zwei Lehrerinnen, sehr viele Fragen.',
      ),
      say('mira', '@mats kannst du bitte prüfen, ob wir genug kleine Schutzbrillen haben?'),
      say(
        'mats',
        'Im Schrank bei der Bohrmaschine liegen **18** Kinderbrillen. Es fehlen vier. Ich habe sechs nachbestellt, sie kommen am Donnerstag.',
        {
          work: [
            ['Bestand nachsehen', '18 Kinderbrillen, Schrank 3'],
            ['Nachbestellen', '6 Stück, Lieferung am Donnerstag'],
          ],
        },
      ),
      say('hannah', 'Perfekt, danke!'),
    ],
  },
  {
    channel: 'allgemein',
    at: [1, '16:40'],
    lines: [
      say(
        'lea',
        'Die Schulklasse hat uns einen Brief geschickt. Lieblingssatz: „Am besten war, dass man Licht bauen kann.“',
        { files: ['lamp-picture'] },
      ),
      say('mira', 'Den hängen wir in die Werkstatt. Direkt über die Biegemaschine.'),
      say('tom', 'Rahmen ist schon in Arbeit.', { after: 9 }),
    ],
  },
  {
    channel: 'allgemein',
    at: 95,
    lines: [
      say(
        'jonas',
        'Heute Nachmittag ist der Strom für etwa zehn Minuten weg, der Elektriker tauscht den Zähler. Bitte vorher speichern.',
      ),
      say(
        'nora',
        'Ich habe die beiden Kundentermine am Nachmittag um eine halbe Stunde verschoben. Beide haben schon zugesagt.',
        {
          work: [['Termine verschieben', '2 Termine, beide bestätigt']],
        },
      ),
      say('paul', 'Danke @nora! @mira, magst du dabei sein, wenn er den neuen Zähler erklärt?', {
        after: 20,
      }),
    ],
  },
  {
    channel: 'werkstatt',
    at: [5, '09:05'],
    lines: [
      say(
        'tom',
        'Der Schirm der Strandlaterne sitzt bei 3 von 12 Stück leicht schief. Ich vermute die Bohrschablone.',
        {
          thread: [
            say('hannah', 'Welche Schablone hast du genommen, die blaue oder die aus Buche?'),
            say('tom', 'Die aus Buche.'),
            say('hannah', 'Die hat seit Herbst 0,4 mm Spiel. Nimm die blaue, ich drucke die andere neu.', {
              after: 5,
            }),
            say('mats', 'Material für eine neue Schablone ist da: Buche, 18 mm, zwei Bretter.', {
              meta: { topic_label: 'Schablone' },
            }),
            say('tom', 'Mit der blauen sitzt alles. Danke euch!', { after: 48 }),
          ],
        },
      ),
      say('mira', 'Hier das aktuelle Modell zum Drehen, falls jemand die Maße am Schirm sehen will.', {
        after: 14,
        files: ['lamp-model'],
      }),
      say('hannah', 'Oh, das ist schön geworden. Der Fuß wirkt jetzt viel ruhiger.'),
    ],
  },
  {
    channel: 'werkstatt',
    at: [2, '13:20'],
    lines: [
      say(
        'jonas',
        '@otto kannst du uns die Abwicklung für den Kegelschirm ausrechnen? Unten 52 cm, oben 22 cm, Höhe 60 cm (Durchmesser).',
      ),
      say(
        'otto',
        'Klar. Für einen Kegelstumpf brauchst du zwei Radien und einen Winkel:\n\n```python\nfrom math import hypot\n\nunten, oben, hoehe = 26.0, 11.0, 60.0      # Radien in cm\nseite = hypot(unten - oben, hoehe)\naussen = seite * unten / (unten - oben)\nwinkel = 360 * unten / aussen\n\nprint(f"{aussen:.1f} cm, {aussen - seite:.1f} cm, {winkel:.1f}°")\n```\n\nErgebnis: **107,2 cm** außen, **45,4 cm** innen, Winkel **87,3°**. Gib an der Naht 1 cm zu.',
        {
          work: [
            ['Formel prüfen', 'Kegelstumpf, Mantelfläche'],
            ['Skript ausführen', '107.2 cm, 45.4 cm, 87.3°'],
          ],
          meta: { topic_label: 'Kegelschirm' },
        },
      ),
      say('jonas', 'Passt auf den Millimeter. Ich nehme alles zurück, was ich je über Mathe gesagt habe.', {
        after: 35,
      }),
    ],
  },
  {
    channel: 'werkstatt',
    at: 200,
    lines: [
      say('mira', 'Welches Kabel nehmen wir für die Serie, das rote oder das sandfarbene?', {
        thread: [
          say('hannah', 'Sandfarben. Rot bekommt dann die Sonderserie.', { after: 25 }),
          say('tom', 'Sandfarben haben wir da, 60 Meter.', { after: 110 }),
          say('hannah', 'Dann ist es beschlossen. @mira, ein Wort von dir und ich schneide zu.', {
            after: 12,
          }),
        ],
      }),
    ],
  },
  {
    channel: 'werkstatt',
    at: 50,
    lines: [
      say('tom', 'Serie ist fertig: zwölf von zwölf, alle gerade. 🎉'),
      say('hannah', 'Ich mache gleich Fotos, solange das Licht so schön durchs Tor fällt.'),
    ],
  },
  {
    channel: 'kundenpost',
    at: [3, '09:15'],
    lines: [
      say(
        'nora',
        'Über Nacht kamen **7 Nachrichten**. Fünf habe ich beantwortet, zwei brauchen euch:\n\n1. Frau Holm vermisst einen Ersatzschirm.\n2. Ein Café in Husum möchte 14 Leuchten und fragt nach Rabatt.',
        {
          work: [
            ['Postfach lesen', '7 neue Nachrichten'],
            ['Antworten schreiben', '5 gesendet'],
          ],
          meta: { topic_label: 'Anfragen' },
          thread: [
            say('mira', 'Husum: 8 % ab zehn Stück, und wir liefern selbst.'),
            say(
              'nora',
              'Ist raus. Ich habe gleich einen Liefertermin in der übernächsten Woche vorgeschlagen.',
              { meta: { topic_label: 'Anfragen' } },
            ),
          ],
        },
      ),
      say('nora', 'Für Frau Holm habe ich eine Antwort vorbereitet.', {
        after: 2,
        meta: {
          mail_draft: {
            id: 'draft_holm',
            kind: 'reply',
            from: 'post@nordlicht.example.com',
            from_name: 'Nordlicht Leuchten',
            to: ['karin.holm@example.com'],
            cc: [],
            subject: 'Re: Ersatzschirm für die Strandlaterne',
            text: 'Guten Tag Frau Holm,\n\ndanke für Ihre Nachricht. Den Schirm haben wir da, er geht morgen früh an Sie raus, natürlich ohne Kosten.\n\nFalls die Fassung wackelt: Ein Viertel nach rechts drehen, bis es leise klickt.\n\nHerzliche Grüße aus der Werkstatt\nNordlicht Leuchten\n\n> Am Montag schrieb Karin Holm:\n> Beim Umzug ist uns leider der Schirm\n> zerbrochen. Gibt es ihn einzeln?',
            status: 'pending',
            error: null,
            decided_at: null,
          },
        },
      }),
    ],
  },
  {
    channel: 'kundenpost',
    at: 130,
    lines: [
      say(
        'nora',
        'Das Café in Husum hat **zugesagt**: 14 × Strandlaterne, Lieferung am 12. Das Angebot hängt an.',
        {
          files: ['offer'],
          work: [['Angebot erstellen', '14 Stück, 8 % Rabatt']],
        },
      ),
    ],
  },
  {
    channel: 'buchhaltung',
    at: [2, '08:00'],
    lines: [
      say(
        'bruno',
        'Wochenstand:\n\n| Offen seit | Rechnungen | Summe |\n|---|---:|---:|\n| unter 14 Tagen | 9 | 4.212,50 € |\n| 14 bis 30 Tagen | 3 | 1.180,00 € |\n| über 30 Tagen | 1 | 349,00 € |\n\nDie eine über 30 Tage ist Hotel Seeblick. Soll ich freundlich erinnern?',
        {
          work: [
            ['Rechnungen abgleichen', '13 offen'],
            ['Zahlungen zuordnen', '21 zugeordnet'],
          ],
          meta: { topic_label: 'Wochenstand' },
          thread: [
            say('mira', 'Ja, bitte freundlich. Die zahlen immer, nur eben nach der Saison.'),
            say('bruno', 'Erledigt. Nächste Erinnerung erst in drei Wochen.', {
              meta: { topic_label: 'Wochenstand' },
            }),
          ],
        },
      ),
      note(
        {
          kind: 'schedule_created',
          agent_id: 'a_bruno',
          trigger_id: 'tr_week',
          cron: '0 8 * * 1',
          prompt: 'Wochenstand der offenen Rechnungen schreiben',
        },
        { after: 4 },
      ),
    ],
  },
  {
    channel: 'shop',
    at: [3, '11:00'],
    lines: [
      say(
        'ida',
        'Drei Vorschläge für den Text zur Strandlaterne:\n\n- *„Wie der letzte Abend am Meer.“*\n- *„Messing, Leinen und ein bisschen Wind.“*\n- *„Macht Licht, kein Theater.“*',
        { work: [['Texte vergleichen', '3 Entwürfe']] },
      ),
      say('hannah', 'Nummer drei!! Bitte Nummer drei.'),
      say('mira', 'Nummer zwei für die Seite, Nummer drei für die Postkarte.', { after: 7 }),
      say(
        'ida',
        'Beides ist drin. Seite und Postkarte sind aktualisiert, die alten Texte liegen noch einen Monat im Archiv.',
      ),
      note({
        kind: 'instructions_changed',
        agent_id: 'a_ida',
        version_id: 'iv_ida_4',
        reason: 'Kürzere Texte, weniger Adjektive',
      }),
    ],
  },
  {
    channel: 'technik',
    at: [1, '09:40'],
    lines: [
      say('jonas', '@otto der Etikettendrucker druckt wieder nur Sternchen. Kannst du nachsehen?'),
      note({
        kind: 'run_interrupted',
        agent_id: 'a_otto',
        run_id: 'run_printer',
        reason: 'timeout',
        retry: true,
        source: 'message',
      }),
      say('jonas', 'Ich habe ihn aus- und wieder eingeschaltet. Jetzt druckt er halbe Sternchen.', {
        after: 12,
      }),
    ],
  },
  {
    channel: 'messe',
    at: [9, '14:00'],
    lines: [
      note({ kind: 'member_added', member_id: 'a_runa', by_user_id: 'u_mira' }),
      say(
        'runa',
        'Gute Nachricht: Stand **4B** ist bestätigt, gleich neben dem Eingang. Hallenplan und Zeiten habe ich in einem PDF zusammengefasst.',
        { files: ['programme'], work: [['Bestätigung lesen', 'Stand 4B, 12 m²']] },
      ),
      say('paul', 'Neben dem Eingang zieht es. Aber alle kommen vorbei. Also: dicke Socken.'),
      say('mira', 'Aufbau machen Tom und ich, Abbau Jonas und Hannah. Einverstanden?', { after: 22 }),
      say('hannah', 'Einverstanden.'),
      note({
        kind: 'topic_closed',
        agent_id: 'a_runa',
        title: 'Standplatz',
        summary: 'Stand 4B ist gebucht, Aufbau am Vortag ab 15 Uhr.',
        open_points: ['Teppich ausleihen', 'Wer bringt die Leiter mit?'],
      }),
    ],
  },
  {
    channel: 'ideen',
    at: [8, '19:22'],
    lines: [
      say(
        'tom',
        'Leuchte, die morgens langsam heller wird und nach Kaffee riecht. Den zweiten Teil löse ich noch.',
      ),
      say('lea', 'Leuchte, die dunkler wird, wenn jemand zu lange redet.', { after: 3 }),
      say('jonas', 'Die brauchen wir im Besprechungsraum.'),
      say('mira', 'Ich schreibe beides auf. Das zweite zuerst.', { after: 40 }),
    ],
  },
  {
    channel: 'dm-mira-nora',
    at: [1, '17:05'],
    lines: [
      say('mira', 'Wie viele Anfragen zur Strandlaterne hatten wir diese Woche?'),
      say('nora', '**31**, davon 9 aus Dänemark. Soll ich eine dänische Antwortvorlage anlegen?', {
        work: [['Postfach durchsuchen', '31 Treffer']],
      }),
      say('mira', 'Ja, gern. Und lass Hannah einmal drüberlesen, sie hat dort studiert.', { after: 2 }),
      say('nora', 'Mache ich. Hannah hat die Vorlage in zehn Minuten im Postfach.'),
    ],
  },
  {
    channel: 'dm-mira-bruno',
    at: [2, '10:10'],
    lines: [
      say(
        'bruno',
        'Die Umsatzsteuer für den letzten Monat ist vorbereitet. Die Bestandsliste vom Stichtag hängt an.',
        { files: ['stock'], work: [['Belege prüfen', '84 Belege, alle vollständig']] },
      ),
      say('mira', 'Danke! Ich schaue heute Abend drauf.'),
    ],
  },
  {
    channel: 'dm-mira-otto',
    at: 35,
    lines: [
      say('mira', 'Kannst du nachsehen, warum das Bild auf meinem Rechner so blass aussieht?'),
      note({
        kind: 'os_approval',
        state: 'expired',
        agent_id: 'a_otto',
        tool: 'os_screenshot',
        summary: 'Einen Screenshot deines Bildschirms machen',
        device_name: 'MacBook von Mira',
        user_id: 'u_mira',
      }),
      say(
        'otto',
        'Du warst gerade nicht da, deshalb habe ich nichts angesehen. Sag einfach Bescheid, dann frage ich noch einmal.',
        { after: 3 },
      ),
    ],
  },
  {
    channel: 'dm-nora-mats',
    at: [1, '09:30'],
    lines: [
      say('nora', 'Haben wir noch einen Ersatzschirm für die Strandlaterne?'),
      say('mats', 'Drei Stück, Regal C, zweites Fach. Ich lege einen zurück.', { after: 1 }),
      say('nora', 'Danke, er geht an Frau Holm.', { after: 1 }),
    ],
  },
  {
    channel: 'dm-mira-juno',
    at: 240,
    lines: [
      say(
        'juno',
        'Guten Morgen, Mira! Heute steht an:\n\n- 11:30 Zahnarzt\n- 17:00 Milan vom Sport abholen\n- Geschenk für Oma (Samstag!)',
      ),
      say('mira', 'Geschenk! Danke. Erinnerst du mich um drei noch einmal?', { after: 11 }),
      say(
        'juno',
        'Um drei melde ich mich. Letztes Jahr hat sie sich über die Rosen gefreut, falls dir nichts einfällt.',
      ),
    ],
  },
];
