import { type Scene, say } from './script';

/** Examples of the cards that agents can add to a conversation. */
export const cardScenes: Scene[] = [
  {
    channel: 'buchhaltung',
    at: [1, '08:40'],
    lines: [
      say('bruno', 'Umsatz je Woche', {
        meta: {
          chart: {
            id: 'umsatz',
            type: 'bar',
            title: 'Umsatz je Woche',
            unit: '€',
            labels: ['KW 40', 'KW 41', 'KW 42', 'KW 43', 'KW 44', 'KW 45', 'KW 46', 'KW 47'],
            series: [
              { name: 'Shop', values: [3180, 3420, 2960, 4110, 4480, 4390, 5120, 5640] },
              { name: 'Händler', values: [1200, 900, 1650, 1480, 1710, 2240, 1980, 2430] },
            ],
          },
        },
      }),
      say('bruno', 'Hotel Seeblick ist seit 31 Tagen offen. So würde ich erinnern:', {
        after: 2,
        meta: {
          tile: {
            id: 'erinnerung',
            title: 'Zahlungserinnerung an Hotel Seeblick',
            text: '349,00 € aus Rechnung 1027, fällig seit dem 14. Die erste Erinnerung kostet nichts.',
            state: 'pending',
            rev: 1,
            inputs: [
              {
                id: 'ton',
                label: 'Ton',
                type: 'select',
                value: 'freundlich',
                options: [
                  { value: 'freundlich', label: 'Freundlich' },
                  { value: 'bestimmt', label: 'Bestimmt' },
                ],
              },
              { id: 'gruss', label: 'Persönlicher Satz', type: 'text', required: true },
            ],
            actions: [
              { id: 'later', label: 'Nächste Woche' },
              { id: 'send', label: 'Erinnern', style: 'primary' },
            ],
          },
        },
      }),
    ],
  },
  {
    channel: 'shop',
    at: [1, '11:20'],
    lines: [
      say('ida', 'Die neue Seite steht.', {
        meta: { preview: { id: 'strandlaterne', title: 'Strandlaterne · Nordlicht Leuchten' } },
      }),
      say('ida', 'Welcher Satz soll oben stehen?', {
        after: 1,
        meta: {
          question: {
            id: 'satz',
            question: 'Welcher Satz soll oben auf der Seite stehen?',
            options: [
              { id: 'meer', label: 'Wie der letzte Abend am Meer.' },
              { id: 'wind', label: 'Messing, Leinen und ein bisschen Wind.' },
            ],
            allow_other: true,
            multiple: false,
            answer: null,
          },
        },
      }),
    ],
  },
  {
    channel: 'technik',
    at: [1, '12:10'],
    lines: [
      say('otto', 'Die Etiketten als Datei, falls der Drucker noch einmal streikt.', {
        files: ['stock'],
        meta: {
          device_file: { name: 'bestand.csv', agent_id: 'a_otto', target: 'desktop', user_id: 'u_mira' },
        },
      }),
      say('otto', 'Und die Seite, auf der sie entstehen.', {
        meta: { preview: { id: 'etiketten', title: 'Etiketten' } },
      }),
    ],
  },
  {
    channel: 'training',
    at: [1, '20:10'],
    lines: [
      say('skip', 'How often we were on the water this season:', {
        meta: {
          chart: {
            id: 'sessions',
            type: 'line',
            title: 'Rowers per week',
            labels: ['Oct 5', 'Oct 12', 'Oct 19', 'Oct 26', 'Nov 2', 'Nov 9', 'Nov 16', 'Nov 23'],
            series: [
              { name: 'Eight', values: [8, 8, 7, 8, 6, 8, 8, 7] },
              { name: 'Fours', values: [12, 15, 14, 9, 11, 16, 12, 13] },
            ],
          },
        },
      }),
      say('skip', 'One question for Saturday.', {
        after: 2,
        meta: {
          tile: {
            id: 'boats',
            title: 'Boats for Saturday',
            text: 'Eleven people have said yes. The eight needs a cox.',
            state: 'pending',
            rev: 1,
            inputs: [{ id: 'cox', label: 'Who coxes?', type: 'text', required: true }],
            actions: [
              { id: 'fours', label: 'Only fours' },
              { id: 'eight', label: 'Take the eight', style: 'primary' },
            ],
          },
        },
      }),
    ],
  },
  {
    channel: 'regatta',
    at: [1, '15:30'],
    lines: [
      say('finn', 'The page for the regatta is up.', {
        meta: { preview: { id: 'regatta', title: 'Spring Regatta' } },
      }),
    ],
  },
];
