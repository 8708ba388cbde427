import { type Scene, say } from './script';

/** Messages that cards on the board refer to: an agent's question, and a run that an event has started. */
export const boardScenes: Scene[] = [
  {
    channel: 'messe',
    at: [2, '10:15'],
    lines: [
      say('ida', 'Für den Stand fehlt noch der Teppich. Drei passen zu Messing und Leinen.', {
        meta: {
          question: {
            id: 'teppich',
            question: 'Welcher Teppich kommt auf den Stand?',
            options: [
              { id: 'sand', label: 'Sand, kurz geschoren' },
              { id: 'moos', label: 'Moosgrün, aus alten Netzen' },
              { id: 'keiner', label: 'Keiner, der Boden ist schön' },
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
    channel: 'shop',
    at: [2, '09:10'],
    lines: [
      say(
        'ida',
        'Eine Bestellung kam zurück: Der Schirm war beim Auspacken eingedrückt. Ersatz ist unterwegs.',
        {
          meta: {
            event_session_id: 'ev_return',
            event_module: 'shop',
            event_title: 'Rücksendung 2214',
            trigger: {
              kind: 'event',
              module_name: 'shop',
              event_type: 'order.returned',
              title: 'Rücksendung 2214',
            },
          },
        },
      ),
    ],
  },
];
