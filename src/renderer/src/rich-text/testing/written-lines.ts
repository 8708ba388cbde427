/**
 * Lines as people and agents write them, with the text that a chat shows (marks as tags) and the text that is copied.
 * If these are missing, a line is shown as it was written, and copied as it is shown.
 */
export const LINES: readonly [written: string, shown?: string, copied?: string][] = [
  // Numbers at the start of a line
  ['4. Januar um 10 Uhr kommt der Monteur.'],
  ['1. Januar\n1. April\n1. Juli'],
  ['24. Dezember\n27. Dezember\n31. Dezember'],
  ['3. OG, Raum 12\n2. OG, Raum 4'],
  ['Termine:\n1. Mai Berlin\n5. Mai Hamburg'],
  ['- 4. Januar\n- 7. Januar', '• 4. Januar\n• 7. Januar', '- 4. Januar\n- 7. Januar'],
  ['# 3. Quartal', '3. Quartal'],
  ['1. [x] bestellt\n2. [ ] bezahlt', '1. ☑ bestellt\n2. ☐ bezahlt'],

  // Signs between numbers
  ['24. - 26. Dezember geschlossen\n3. + 4. Stock'],
  [
    '- 24. - 26. Dezember zu\n- Inventur\n  - Lager',
    '• 24. - 26. Dezember zu\n• Inventur• Lager',
    '- 24. - 26. Dezember zu\n- Inventur\n  - Lager',
  ],
  ['Umsatz:\n+ 5 % Berlin\n- 3 % Köln\n= 2 %'],
  [
    '```\n- a\n```\nKonto:\n+ 1.200 € Gehalt\n- 50 € Miete\n1. prüfen',
    '<code>- a</code>\nKonto:\n+ 1.200 € Gehalt\n- 50 € Miete\n1. prüfen',
  ],
  [
    'Hotel:\n+ **nah**\n+ günstig\n- laut\nAlso:\n- [ ] buchen',
    'Hotel:\n+ <strong>nah</strong>\n+ günstig\n- laut\nAlso:\n• ☐ buchen',
    'Hotel:\n+ nah\n+ günstig\n- laut\nAlso:\n☐ buchen',
  ],
  [
    'Neu:\n- Preis\n- 2 Farben\n```diff\n- 8 €\n+ 9 €\n```',
    'Neu:\n• Preis\n• 2 Farben\n<code>- 8 €\n+ 9 €</code>',
    'Neu:\n- Preis\n- 2 Farben\n- 8 €\n+ 9 €',
  ],
  [
    '1. ```\n   npm i\n   ```\n- Preis\n- Farbe',
    '1. <code>npm i</code>\n• Preis\n• Farbe',
    '1. npm i\n- Preis\n- Farbe',
  ],
  [
    '1. ```\n   npm i\n- Preis\n- Farbe',
    '1. <code>npm i</code>\n• Preis\n• Farbe',
    '1. npm i\n- Preis\n- Farbe',
  ],
  ['+ 5. Mai\n- 7. Mai'],
  ['+ nah\n(am See)\n- laut\n+ günstig'],
  [
    'Es fehlen:\n- 3 Lampen\n- 2 Kabel',
    'Es fehlen:\n• 3 Lampen\n• 2 Kabel',
    'Es fehlen:\n- 3 Lampen\n- 2 Kabel',
  ],

  // Stars
  ['Das Paket ist 80*40*30 cm groß, 5 * 3 Stück.'],
  ['Liebe Kolleg*innen und Kund*innen,'],
  [
    'Gilt für **Kund*innen** und *alle Kolleg*innen*',
    'Gilt für <strong>Kund*innen</strong> und <em>alle Kolleg*innen</em>',
  ],
  ['Das ist un**glaub**lich', 'Das ist un<strong>glaub</strong>lich'],
  ['Alle *.pdf und *.docx'],

  // Lines that would underline a heading or define a link in Markdown
  ['Viele Grüße\n--\nEva\n=====\nZavi'],
  ['[Kunde]: Sonnenschein\n[Termin]: Montag\nBitte anrufen'],
  ['Der [Kunde] kommt.\n\n[Kunde]: Sonnenschein', 'Der [Kunde] kommt.\n[Kunde]: Sonnenschein'],
  ['Preis 5 €\n\n[^1]: ohne Versand', 'Preis 5 €\n[^1]: ohne Versand'],
  [
    'Preis 1.200[^1] €\n\n[^1]: ohne Versand',
    'Preis 1.200[1] €\nFußnoten\n1. ohne Versand ',
    'Preis 1.200[1] €\n1. ohne Versand',
  ],

  // Quotes
  ['> Wann?\nMorgen.\n> Wo?\nIn Köln.', 'Wann?\nMorgen.\nWo?\nIn Köln.', '> Wann?\nMorgen.\n> Wo?\nIn Köln.'],

  // Addresses
  ['Wir sind müller-söhne.de, bald shop.comédie.fr'],
  ['Mail an jörg@example.com und info@müller.de'],
  ['Kontakt (eva@example.com) oder Telefon', 'Kontakt (<a>eva@example.com</a>) oder Telefon'],
  [
    '„Siehe https://example.com/a.“ und »www.example.com«, “example.com/b” (‘https://example.com’), ‹example.com/c›',
    '„Siehe <a>https://example.com/a</a>.“ und »<a>www.example.com</a>«, “<a>example.com/b</a>” (‘<a>https://example.com</a>’), ‹<a>example.com/c</a>›',
  ],
  ['On https://example.com’s page', 'On <a>https://example.com</a>’s page'],

  // Paths, code and tables
  ['<p>\n  Mai', '<p>\n  Mai', '<p>\n  Mai'],
  ['Liegt auf \\\\nas\\daten'],
  ['Siehe C:\\Users\\max und "C:\\\\Users"', 'Siehe C:\\Users\\max und "C:\\Users"'],
  ['Erst:\n```npm install\nnpm start\n```', 'Erst:\n<code>npm install\nnpm start</code>'],
  ['Erst:\n```sh\nnpm ins', 'Erst:\n<code>npm ins</code>'],
  [
    '| Befehl | Zweck |\n|:---|---|\n| `a | b` | Röhre |',
    'Befehl|Zweck||\n`a|b`|Röhre|',
    'Befehl\tZweck\t\n`a\tb`\tRöhre',
  ],
];
