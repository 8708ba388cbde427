/** The ways of a line. One that isn't named in the table goes like the one before it, the first as it was written. */
export interface Ways {
  /** In a chat, with what is marked in tags. */
  shown: string;
  /** For another program. */
  copied: string;
  /** In the threads inbox, the search and notifications: all in one line. */
  listed: string;
  /** In a call and by push-to-talk. */
  said: string;
}

/** Lines as people type them and as agents answer, and what becomes of them. */
export const LINES: readonly [written: string, ways?: Partial<Ways>][] = [
  // Numbers at a line's start
  ['4. Januar um 10 Uhr kommt der Monteur.'],
  ['24. Dezember\n27. Dezember\n31. Dezember'],
  ['2. ja\n5. nein'],
  ['3. OG, Raum 12\n2. OG, Raum 4'],
  ['Termine:\n1. Mai Berlin\n5. Mai Hamburg'],
  ['§ 3 Abs. 2\n3. Satz'],
  [
    '- 4. Januar\n- 7. Januar',
    { shown: '• 4. Januar\n• 7. Januar', copied: '- 4. Januar\n- 7. Januar', listed: '4. Januar 7. Januar' },
  ],
  ['# 3. Quartal', { shown: '3. Quartal' }],
  ['1. Haus A\n1. Haus B\n1. Haus C', { shown: '1. Haus A\n2. Haus B\n3. Haus C' }],
  [
    '1. [x] bestellt\n2. [ ] bezahlt',
    { shown: '1. ☑ bestellt\n2. ☐ bezahlt', listed: '1. bestellt 2. bezahlt' },
  ],

  ['24. - 26. Dezember geschlossen\n3. + 4. Stock'],
  ['Umsatz:\n+ 5 % Berlin\n- 3 % Köln\n= 2 %'],
  [
    'Umsatz:\n- 3 Lampen\n- 2. - 4. Mai',
    {
      shown: 'Umsatz:\n• 3 Lampen\n• 2. - 4. Mai',
      copied: 'Umsatz:\n- 3 Lampen\n- 2. - 4. Mai',
      listed: 'Umsatz: 3 Lampen 2. - 4. Mai',
    },
  ],

  // Stars
  ['Das Paket ist 80*40*30 cm groß, 5 * 3 Stück.'],
  ['Liebe Kolleg*innen und Kund*innen,'],
  [
    'Gilt für **Kund*innen** und *alle Kolleg*innen*',
    {
      shown: 'Gilt für <strong>Kund*innen</strong> und <em>alle Kolleg*innen</em>',
      copied: 'Gilt für Kund*innen und alle Kolleg*innen',
    },
  ],
  ['Passwort: a*b*c_d_e'],
  ['Alle *.pdf und *.docx'],
  [
    'Das ist un**glaub**lich',
    {
      shown: 'Das ist un<strong>glaub</strong>lich',
      copied: 'Das ist unglaublich',
      listed: 'Das ist un**glaub**lich',
      said: 'Das ist unglaublich',
    },
  ],
  ['Macht 5 \\* 3, siehe datei\\_neu', { shown: 'Macht 5 * 3, siehe datei_neu' }],

  // Lines that define something in Markdown
  ['[Kunde]: Sonnenschein\n[Termin]: Montag\nBitte anrufen'],
  ['Protokoll\n\n[12:01]: Start\n[12:05]: Ende'],
  ['Der [Kunde] kommt.\n\n[Kunde]: Sonnenschein', { shown: 'Der [Kunde] kommt.\n[Kunde]: Sonnenschein' }],
  [
    'Laut [1][2].\n\n[1]: https://a.example.com\n[2]: https://b.example.com',
    {
      shown:
        'Laut <a>[1]</a><a>[2]</a>.\n[1]: <a>https://a.example.com</a>\n[2]: <a>https://b.example.com</a>',
      copied:
        'Laut [1] (https://a.example.com), [2] (https://b.example.com).\n[1]: https://a.example.com\n[2]: https://b.example.com',
      listed: 'Laut [1][2]. [1]: https://a.example.com [2]: https://b.example.com',
    },
  ],
  ['Preis 5 €\n\n[^1]: ohne Versand'],
  [
    'Preis 1.200[^1] €\n\n[^1]: ohne Versand',
    {
      shown: 'Preis 1.200[1] €\nFußnoten\n1. ohne Versand ',
      copied: 'Preis 1.200[1] €\n1. ohne Versand',
      listed: 'Preis 1.200[^1] € [^1]: ohne Versand',
    },
  ],
  [
    'Mehr im [Bericht].\n\n[Bericht]: https://example.com',
    {
      shown: 'Mehr im <a>Bericht</a>.\n[Bericht]: <a>https://example.com</a>',
      copied: 'Mehr im Bericht (https://example.com).\n[Bericht]: https://example.com',
      listed: 'Mehr im [Bericht]. [Bericht]: https://example.com',
    },
  ],

  // Addresses
  ['Wir sind müller-söhne.de, bald shop.comédie.fr'],
  ['Mail an jörg@example.com und info@müller.de'],
  ['Kontakt (eva@example.com) oder Telefon', { shown: 'Kontakt (<a>eva@example.com</a>) oder Telefon' }],

  [
    '„Siehe https://example.com/a.“ und »www.example.com«, “example.com/b” (‘https://example.com’), ‹example.com/c›',
    {
      shown:
        '„Siehe <a>https://example.com/a</a>.“ und »<a>www.example.com</a>«, “<a>example.com/b</a>” (‘<a>https://example.com</a>’), ‹<a>example.com/c</a>›',
    },
  ],
  ['On https://example.com’s page', { shown: 'On <a>https://example.com</a>’s page' }],

  // Paths, accents and code
  ['Liegt auf \\\\nas\\projekte und P:\\_Vorlagen\\neu'],
  ['Siehe C:\\Users\\max\\.ssh und datei_name_neu.pdf'],
  [
    'Wie geht`s? Mir geht`s gut, dank `npm test`.',
    {
      shown: 'Wie geht`s? Mir geht`s gut, dank <code>npm test</code>.',
      copied: 'Wie geht`s? Mir geht`s gut, dank npm test.',
    },
  ],
  [
    'Erst:\n```npm install\nnpm start\n```',
    {
      shown: 'Erst:\n<code>npm install\nnpm start</code>',
      copied: 'Erst:\nnpm install\nnpm start',
      listed: 'Erst: [Code]',
      said: 'Erst:',
    },
  ],
  [
    'Erst:\n```sh\nnpm ins',
    { shown: 'Erst:\n<code>npm ins</code>', copied: 'Erst:\nnpm ins', listed: 'Erst: [Code]', said: 'Erst:' },
  ],
  ['Schönes Wochenende ~~~ Mira', { said: 'Schönes Wochenende Mira' }],

  // Tables, quotes and rules
  ['\tMai\tJuni\nLampen\t3\t4\n\t\t7'],
  ['<p>\n\t<b>Mai</b>\tJuni'],
  [
    '1.\tLampen\n\t- matt\n2.\tKabel',
    {
      shown: '1. Lampen• matt\n2. Kabel',
      copied: '1. Lampen\n   - matt\n2. Kabel',
      listed: '1. Lampen matt 2. Kabel',
    },
  ],
  [
    '| Befehl | Zweck |\n|:---|---|\n| `a | b` | Röhre |',
    {
      shown: 'Befehl|Zweck||\n`a|b`|Röhre|',
      copied: 'Befehl\tZweck\t\n`a\tb`\tRöhre',
      listed: 'Befehl Zweck a b Röhre',
    },
  ],
  [
    '> Ja\n> > Nein?\n\n---\n\nDoch',
    { shown: 'Ja\nNein?\nDoch', copied: '> Ja\n> \n> > Nein?\nDoch', listed: 'Ja Nein? Doch' },
  ],
  [
    '> Wann?\nMorgen.\n>> Wo?\n> In Köln.\nGut',
    {
      shown: 'Wann?\nMorgen.\nWo?\nIn Köln.\nGut',
      copied: '> Wann?\nMorgen.\n> > Wo?\n> \n> In Köln.\nGut',
      listed: 'Wann? Morgen. Wo? In Köln. Gut',
    },
  ],
  ['Viele Grüße\n--\nEva\n=====\nZavi', { listed: 'Viele Grüße Eva ===== Zavi' }],
];
