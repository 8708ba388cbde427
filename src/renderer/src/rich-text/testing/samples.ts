/** Typical texts of a channel, for tests and benchmarks. */
export const SAMPLES: readonly string[] = [
  'Morgen zusammen, ich bin ab zehn wieder da.',
  'Danke, sieht gut aus!\nIch schaue heute Nachmittag noch einmal drüber.',
  'Hi @scout-bot, kannst du in #team-büro nachsehen? Mehr steht auf example.com/preise.',
  'Two things first:\n\n1. Who has a last look at it?\n2. Is Friday soon enough?\n\n- a\n\n- b\n\nThen we start.',
  'Der Stand:\n\n| Aufgabe | Wer | Bis |\n|---|---|---:|\n| Muster verschicken | Hannah | Mi |\n| Preise prüfen | Bruno | Do |\n\nAlles **im Plan**, ~~bis auf~~ auch die Texte.',
  'So würde ich es machen:\n\n```ts\nexport const brutto = (netto: number) => netto * 1.19;\n\nbrutto(100);\n```\n\nGerundet wird `erst am Ende`.',
  'Quellen (https://a.example.org, https://b.example.org) und [hier](https://example.com/a).',
  '> Ein Zitat\n> über zwei Zeilen\n\nDazu: <b>fett</b> & ![Bild](https://example.com/x.png)\n\n- [x] erledigt\n- [ ] offen',
  '# Bericht\n\nErster Absatz mit *Betonung*.\n\n## Zahlen\n\n- eins\n  - eins a\n\n    ```\n    tief\n    ```\n\nEnde.',
];
